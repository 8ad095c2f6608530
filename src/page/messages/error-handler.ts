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

/** Shows an error to the user, whether it is from a converter, a script, the container or the Java layer. */
export function errorHandlerImpl(request: unknown, response: unknown): void {
  errors++
  if (isKnown()) return
  const record = toRecord(response)
  if (isValidating() && isRefusal(record)) refusals.push({ request, exception: response })
  else if (record['.type'] === BATCH_VALIDATION) record.batch?.forEach(showRecord)
  // Without a connection or after the end of a session, for example, all requests fail in the same way. That is shown
  // only once, but each refused value is.
  else if (isRefusal(record) || !isShown(textOf(record))) showRecord(record)
}

/** A container may also report a failure as a mere text, or without saying what went wrong. */
function toRecord(response: unknown): ExceptionRecord {
  if (response instanceof NotAnsweredException) return { message: userText('MSG_NOT_ANSWERED') }
  return typeof response === 'object' && response !== null ? response : { message: String(response ?? '') }
}

function showRecord(record: ExceptionRecord): void {
  addMessage(record.severity?.toLowerCase(), textOf(record))
}

/** Many exceptions of the Java layer have no message. */
function textOf({ message }: ExceptionRecord): string {
  return message || userText('MSG_NOT_POSSIBLE')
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
