import { NotAnsweredException } from '#el'
import { ConverterException } from '../converter/converter-exception.ts'
import { userText } from '../platform/user-text.ts'
import { isValidating, refusals } from '../validation/running.ts'
import { BATCH_VALIDATION, type ExceptionRecord, isRefusal } from './exception-records.ts'
import { addMessage, isShown } from './message-box.ts'

/** How many errors there have been. */
let errors = 0

const never = () => false
let isKnown = never

/** Until the answer is called, shows no errors that the user knows already. */
export function hushErrors(areKnown: () => boolean): () => void {
  isKnown = areKnown
  return () => {
    isKnown = never
  }
}

/** Shows any error to the user: a converter's, a script's or the Java layer's. */
export function errorHandlerImpl(request: unknown, response: any): void {
  errors++
  if (isKnown()) return
  if (response instanceof ConverterException) addMessage(response.severity, response.detail)
  else if (response instanceof NotAnsweredException) showSilence()
  else if (response instanceof Error) addMessage('error', response.message)
  else if (isValidating() && isRefusal(response)) refusals.push({ request, exception: response })
  else showRecord(response)
}

/** Without a connection one request after the other is not answered, and the user knows after the first. */
function showSilence(): void {
  const text = userText('MSG_NOT_ANSWERED')
  if (!isShown(text)) addMessage('error', text)
}

function showRecord(record: ExceptionRecord): void {
  const single = record['.type'] === BATCH_VALIDATION ? (record.batch ?? []) : [record]
  for (const { severity, message } of single) addMessage(severity?.toLowerCase(), message ?? '')
}

/**
 * Begins something that the user wants. The answer tells him that it has failed, unless he has been told of an error
 * since: one failure, one message.
 */
export function watchErrors(): () => void {
  const before = errors
  return () => {
    if (errors === before) errorHandlerImpl(null, new Error(userText('MSG_NOT_POSSIBLE')))
  }
}
