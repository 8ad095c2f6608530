export { addCover, removeCover } from './covers.ts'
export { displayZovPage } from './display-page.ts'
export {
  hideLoadingIndicator,
  hideLoadingIndicatorOnlyIfFirstTime,
  showLoadingIndicator,
} from './loading-indicator.ts'
export { prepareNextPages } from './prepare-next.ts'
export { findBodyPage, findCurrentContainer, getCurrentPageName } from './view-container.ts'
