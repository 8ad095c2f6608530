export { INVALID_LIST, UNSET_LIST, VALID_LIST } from './failures.ts'
export { applyRequiredMarker, registerInputValue } from './input-value.ts'
export { isValidating } from './running.ts'
export { buildValidationData, requiredControlValueChanged, validate } from './validate.ts'
