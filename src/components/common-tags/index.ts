export { act } from './command.ts'
export { bindLabel, createField, type Field, getLabelId, nameControl } from './field.ts'
export { openPicker, type Picker } from './picker.ts'
export { isUnreadable } from './unreadable.ts'
