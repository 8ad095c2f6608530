import { registerRenderers } from '#page'
import { selectBooleanCheckbox } from './select-boolean-checkbox.ts'
import { selectBooleanSwitch } from './select-boolean-switch.ts'
import { selectItem } from './select-item.ts'
import { selectManyCheckbox } from './select-many-checkbox.ts'
import { selectManyChoice } from './select-many-choice.ts'
import { selectOneButton } from './select-one-button.ts'
import { selectOneChoice } from './select-one-choice.ts'
import { selectOneRadio } from './select-one-radio.ts'

registerRenderers('zov', {
  selectBooleanCheckbox,
  selectBooleanSwitch,
  selectItem,
  selectManyCheckbox,
  selectManyChoice,
  selectOneButton,
  selectOneChoice,
  selectOneRadio,
})
