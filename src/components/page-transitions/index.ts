export { type Direction, fade, flip, slide } from './motions.ts'
