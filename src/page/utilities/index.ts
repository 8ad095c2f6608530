export { arrange } from './arrangement.ts'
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
  updateDate,
  updateTime,
} from './dates.ts'
export { _getNonPrimitiveElementData, _setNonPrimitiveElementData } from './element-data.ts'
export { createBlock, createButton, createElement } from './elements.ts'
export { noteFocus, returnFocus } from './focus-keeping.ts'
export {
  getBrowserViewportScrollLeft,
  getBrowserViewportScrollTop,
  getComputedStyle,
  getElementLeft,
  getElementTop,
  isRightToLeft,
} from './geometry.ts'
export { motionTime, waitForMotion } from './motion.ts'
export { moveElement } from './moving.ts'
export { getScrollPosition, restoreScrollPosition } from './scroll-positions.ts'
export {
  arrayRemove,
  getObjectValue,
  getTextValue,
  isFiniteNumber,
  readChoice,
  readInteger,
  SECRET,
} from './values.ts'
