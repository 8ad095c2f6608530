import { registerRenderers } from '#page'
import { iterator } from './iterator.ts'
import { listItem } from './list-item.ts'
import { listView } from './list-view.ts'

registerRenderers('zov', { iterator, listItem, listView })
