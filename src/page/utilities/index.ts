export { createBlock } from './blocks.ts'
export {
  callCounter,
  getUnresolvedCallDepth,
  popNonBlockingCall,
  pushNonBlockingCall,
} from './call-counter.ts'
export {
  addCSSClassName,
  addOrRemoveCSSClassName,
  getCSSClassNameIndex,
  removeCSSClassName,
} from './class-names.ts'
export {
  addPadding,
  extractDateFromDateObject,
  extractTimeFromDateObject,
  readDate,
  updateDate,
  updateTime,
} from './dates.ts'
export { _getNonPrimitiveElementData, _setNonPrimitiveElementData } from './element-data.ts'
export {
  getBrowserViewportScrollLeft,
  getBrowserViewportScrollTop,
  getComputedStyle,
  getElementLeft,
  getElementTop,
} from './geometry.ts'
export { applyRequiredMarker, registerInputValue } from './input-fields.ts'
export {
  buildRelativePath,
  currentPageContainingFolder,
  getDtFolderPath,
  hasProtocol,
} from './resource-paths.ts'
export { getScrollPosition, restoreScrollPosition, type ScrollPosition } from './scroll-positions.ts'
export { arrayRemove, getObjectValue, getTextValue } from './values.ts'
