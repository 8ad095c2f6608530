export { act } from './command.ts'
export { bindLabel, createField, describeControl, type Field, getLabelId, nameControl } from './field.ts'
export {
  acceptsInput,
  getSharedValue,
  getValue,
  isOnItsWay,
  refreshBy,
  registerChoice,
  registerValue,
  reportChange,
  sendValue,
} from './field-value.ts'
export { openPicker } from './picker.ts'
export { isUnreadable } from './unreadable.ts'
