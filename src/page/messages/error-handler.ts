import { ConverterException } from '../converter/converter-exception.ts'
import { isValidating, refusals } from '../validation/running.ts'
import { BATCH_VALIDATION, type ExceptionRecord, isRefusal } from './exception-records.ts'
import { addMessage } from './message-box.ts'

/** Shows any error to the user: a converter's, a script's or the Java layer's. */
export function errorHandlerImpl(request: unknown, response: any): void {
  if (response instanceof ConverterException) addMessage(response.severity, response.detail)
  else if (response instanceof Error) addMessage('error', response.message)
  else if (isValidating() && isRefusal(response)) refusals.push({ request, exception: response })
  else showRecord(response)
}

function showRecord(record: ExceptionRecord): void {
  const single = record['.type'] === BATCH_VALIDATION ? (record.batch ?? []) : [record]
  for (const { severity, message } of single) addMessage(severity?.toLowerCase(), message ?? '')
}
