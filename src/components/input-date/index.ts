import { registerRenderers } from '#page'
import { inputDate } from './input-date.ts'

registerRenderers('zov', { inputDate })
