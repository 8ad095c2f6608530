import { publish } from '#base'
import * as commonTags from '#common-tags'
import { registerRenderers } from '#page'
import { commandButton } from './command-button.ts'
import { commandLink } from './command-link.ts'
import { goLink } from './go-link.ts'
import { image } from './image.ts'
import { inputText } from './input-text.ts'
import { outputText } from './output-text.ts'
import { spacer } from './spacer.ts'
import { verbatim } from './verbatim.ts'
import { view } from './view.ts'
import './drag-scrolling.ts'

registerRenderers('zov', {
  view,
  spacer,
  verbatim,
  goLink,
  outputText,
  inputText,
  image,
  commandLink,
  commandButton,
})

publish('zov', { createField: commonTags.createField })
publish('tavo.modules', { commonTags })
