import { registerRenderers } from '#page'
import { commandButton } from './command-button.ts'
import { inputText } from './input-text.ts'
import { outputText } from './output-text.ts'
import { view } from './view.ts'

registerRenderers('zov', { commandButton, inputText, outputText, view })
