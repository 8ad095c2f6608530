import { ConverterException } from '../converter/converter-exception.ts'
import { isValidating, refusals } from '../validation/running.ts'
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
export function errorHandlerImpl(request: unknown, response: any): void {
  if (response instanceof ConverterException) addMessage(response.severity, response.detail)
  else if (response instanceof Error) addMessage('error', response.message)
  else if (isValidating() && isRefusal(response)) refusals.push({ request, exception: response })
  else showRecord(response)
}

function isRefusal({ '.type': type }: ExceptionRecord): boolean {
  return type === VALIDATION || type === BATCH_VALIDATION
}

function showRecord(record: ExceptionRecord): void {
  const single = record['.type'] === BATCH_VALIDATION ? (record.batch ?? []) : [record]
  for (const { severity, message } of single) addMessage(severity?.toLowerCase(), message ?? '')
}
