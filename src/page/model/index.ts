export { createRows } from './create-rows.ts'
export { getElsFromString, getElValue, invokeEl, NULL_MARKER, setElValue } from './expressions.ts'
export {
  restoreContext,
  storeVariable,
  tearDownContext,
} from './iteration-variables.ts'
export { bulkLoadProviders } from './load-rows.ts'
export { loadBundle } from './message-bundle.ts'
export { requireRows, showAllRowsOrNone } from './require-rows.ts'
export { createIterator } from './row-iterators.ts'
export { readLimit, readPageSize } from './row-limits.ts'
export {
  awaitsRows,
  forEachRow,
  getRowKeys,
  getUnmovedRows,
  stampMoreRows,
  stampRows,
  type UnmovedRows,
  updateRows,
  visitRows,
} from './stamped-rows.ts'
