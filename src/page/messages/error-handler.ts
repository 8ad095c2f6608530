import { NotAnsweredException } from '#el'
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
  if (response instanceof NotAnsweredException) showRecords([{ message: userText('MSG_NOT_ANSWERED') }])
  else if (isValidating() && isRefusal(response)) refusals.push({ request, exception: response })
  else showRecords(response['.type'] === BATCH_VALIDATION ? (response.batch ?? []) : [response])
}

/**
 * Shows the exceptions of a request, except those that the user sees already. Without a connection or after the end of
 * a session, for example, all requests fail in the same way.
 */
function showRecords(records: ExceptionRecord[]): void {
  const unseen = records.filter(({ message }) => !isShown(message ?? ''))
  for (const { severity, message } of unseen) addMessage(severity?.toLowerCase(), message ?? '')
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
