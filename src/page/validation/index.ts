export { INVALID_LIST, isNodeRendered, UNSET_LIST } from './failures.ts'
export { isValidating } from './running.ts'
export { noteUnread } from './unread.ts'
export { buildValidationData, requiredControlValueChanged, validate } from './validate.ts'
