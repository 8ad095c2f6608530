export { TavocContext, ViewHistory } from './context.ts'
export { addFeatureRootPrefix, feature } from './feature.ts'
export { LogUtil } from './log.ts'
export { MsgUtil } from './messages.ts'
export { readDocumentsAhead } from './metadata/documents.ts'
export { NavigationHandler, type NavigationRequest } from './navigation-handler.ts'
export { NavigationResult } from './navigation-result.ts'
export {
  getEntryPointDocumentPath,
  getFeatureRoot,
  getOwnAddress,
  getUrlParamValue,
  getZovDtMode,
} from './query-keys.ts'
export type { InitialViewRequest } from './routing/first-view.ts'
export { giveUpView, isBackOutcome } from './routing/go-back.ts'
export { findNextPages, guessFirstPage } from './routing/next-pages.ts'
export { registerViewHistoryListener, ViewHistoryItem, type ViewHistoryListener } from './view-history.ts'
