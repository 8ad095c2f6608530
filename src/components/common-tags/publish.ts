import { publish } from '#base'
import * as commonTags from '#common-tags'
import { registerRenderers } from '#page'
import { commandButton } from './command-button.ts'
import { inputText } from './input-text.ts'
import { outputText } from './output-text.ts'
import { view } from './view.ts'

registerRenderers('zov', { commandButton, inputText, outputText, view })

publish('zov', { createField: commonTags.createField })
publish('tavo.modules', { commonTags })
