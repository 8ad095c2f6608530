import { NotAnsweredException } from '#el'
import { ConverterException } from '../converter/converter-exception.ts'
import { userText } from '../platform/user-text.ts'
import { isValidating, refusals } from '../validation/running.ts'
import { BATCH_VALIDATION, type ExceptionRecord, isRefusal } from './exception-records.ts'
import { addMessage, isShown } from './message-box.ts'

/** How many errors have occurred. */
let errors = 0

const never = () => false
let isKnown = never

/** Hides errors that the user already knows about, until the returned function is called. */
export function hushErrors(areKnown: () => boolean): () => void {
  isKnown = areKnown
  return () => {
    isKnown = never
  }
}

/** Shows an error to the user, whether it is from a converter, a script or the Java layer. */
export function errorHandlerImpl(request: unknown, response: any): void {
  errors++
  if (isKnown()) return
  if (response instanceof ConverterException) addMessage(response.severity, response.detail)
  else if (response instanceof NotAnsweredException) showSilence()
  else if (response instanceof Error) addMessage('error', response.message)
  else if (isValidating() && isRefusal(response)) refusals.push({ request, exception: response })
  else showRecord(response)
}

/**
 * Shows that a request was not answered. Without a connection that happens to every request, so it is shown only once.
 */
function showSilence(): void {
  const text = userText('MSG_NOT_ANSWERED')
  if (!isShown(text)) addMessage('error', text)
}

function showRecord(record: ExceptionRecord): void {
  const single = record['.type'] === BATCH_VALIDATION ? (record.batch ?? []) : [record]
  for (const { severity, message } of single) addMessage(severity?.toLowerCase(), message ?? '')
}

/**
 * Called at the beginning of something that the user wants. The returned function reports that it has failed, unless
 * there has been an error since, so that each failure has one message.
 */
export function watchErrors(): () => void {
  const before = errors
  return () => {
    if (errors === before) errorHandlerImpl(null, new Error(userText('MSG_NOT_POSSIBLE')))
  }
}
