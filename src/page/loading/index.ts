export { includeCss } from './include-css.ts'
export { includeJs, includeTogether } from './include-js.ts'
export {
  buildRelativePath,
  currentPageContainingFolder,
  getDtFolderPath,
  hasProtocol,
} from './resource-paths.ts'
export { iteratorResolve, serialResolve } from './serial-resolve.ts'
