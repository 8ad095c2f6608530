export { includeCss } from './include-css.ts'
export { includeJs } from './include-js.ts'
export { iteratorResolve, serialResolve } from './serial-resolve.ts'
