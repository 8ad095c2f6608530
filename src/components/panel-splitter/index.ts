import { registerRenderers } from '#page'
import { panelItem } from './panel-item.ts'
import { panelSplitter } from './panel-splitter.ts'

registerRenderers('zov', { panelItem, panelSplitter })
