export { includeCss } from './include-css.ts'
export { includeJs } from './include-js.ts'
export { readText } from './package-files.ts'
export {
  buildRelativePath,
  currentPageContainingFolder,
  getDtFolderPath,
  hasProtocol,
} from './resource-paths.ts'
export { iteratorResolve, serialResolve } from './serial-resolve.ts'
