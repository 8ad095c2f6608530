/** The canvas back end, a separate script. The toolkit finds its classes by their type names when it draws. */

export { KroHtmlImageLoader as KroCanvasImageLoader, KroJsExt as KroCanvasJsExt } from '#toolkit'
export * from './container.ts'
export * from './document-utils.ts'
export { KroCanvasDrawUtils } from './draw-utils.ts'
export * from './factory.ts'
export * from './marker.ts'
export { KroCanvasShape } from './shape.ts'
export * from './shapes.ts'
export * from './text.ts'
