export { createBlock } from './blocks.ts'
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
export { getScrollPosition, restoreScrollPosition } from './scroll-positions.ts'
export { arrayRemove, getObjectValue, getTextValue, isFiniteNumber } from './values.ts'
