import { ConverterException } from '../converter/converter-exception.ts'
import { isValidating } from '../validation/running.ts'
import { addMessage } from './message-box.ts'

/** An exception of the Java layer. */
interface ExceptionRecord {
  '.type'?: string
  severity?: string
  message?: string
  /** What a "BatchValidationException" is made of. */
  batch?: ExceptionRecord[]
}

const VALIDATION = 'quorix.tavoqv.framework.exception.ValidationException'
const BATCH_VALIDATION = 'quorix.tavoqv.framework.exception.BatchValidationException'

/** Shows any error to the user: a converter's, a script's or the Java layer's. */
export function errorHandlerImpl(_request: unknown, response: any): void {
  if (response instanceof ConverterException) addMessage(response.severity, response.detail)
  else if (response instanceof Error) addMessage('error', response.message)
  else showRecord(response)
}

function showRecord(record: ExceptionRecord): void {
  const isBatch = record['.type'] === BATCH_VALIDATION
  // A validation shows afterwards what its groups have refused.
  if (isValidating() && (isBatch || record['.type'] === VALIDATION)) return
  for (const { severity, message } of isBatch ? (record.batch ?? []) : [record]) {
    addMessage(severity?.toLowerCase(), message ?? '')
  }
}
