import { publish } from '#base'
import { registerConverter } from '#page'
import { createDateTimeConverter } from './convert-date-time.ts'
import { createNumberConverter } from './convert-number.ts'

registerConverter('convertNumber', createNumberConverter)
registerConverter('convertDateTime', createDateTimeConverter)

publish('zov', { createDateTimeConverter, createNumberConverter })
