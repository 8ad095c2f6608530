export type * from './display/platform-object.ts'
