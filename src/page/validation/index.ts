export { INVALID_LIST, isNodeRendered, UNSET_LIST } from './failures.ts'
export { isValidating } from './running.ts'
export { buildValidationData, requiredControlValueChanged, validate } from './validate.ts'
