export * from './core/index.ts'
export * from './expression/index.ts'
export * from './model/index.ts'
