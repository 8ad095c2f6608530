export { getElsFromString, getElValue, invokeEl, setElValue } from './expressions.ts'
export { restoreContext, type StoredVariable, storeVariable, tearDownContext } from './iteration-variables.ts'
export { bulkLoadProviders, createIterator, isFiniteNumber, type RowIterator } from './row-iterators.ts'
