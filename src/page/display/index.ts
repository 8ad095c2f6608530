export { displayZovPage } from './display-page.ts'
export { processPreDestroy, removeZovDomNode } from './element-removal.ts'
export { hideLoadingIndicator, showLoadingIndicator } from './loading-indicator.ts'
export { getPageRootNode } from './page-root.ts'
