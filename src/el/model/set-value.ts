import { ELException, PropertyNotWritableException } from '../core/exceptions.ts'
import { level } from '../core/logging.ts'
import { perf } from '../core/perf.ts'
import { isException } from '../core/values.ts'
import { parse } from '../expression/parser.ts'
import { isProperty, setLocalValue, setProperty, writePairs } from './cache.ts'
import { asList, type Callback, type Callbacks, callAll, callbackList } from './callbacks.ts'
import { isJavaAvailable } from './channel.ts'
import { context } from './context.ts'
import { nvpSimulatedErrors } from './error-handlers.ts'
import { getListOfTerms, readAgain } from './get-value.ts'
import { askModel } from './java-layer.ts'
import { notifyDataChangeListeners, notifyOfAnswers } from './listeners.ts'
import { logMessage } from './log.ts'
import { forgetAnswers } from './missing-terms.ts'
import { endWrite, startWrite, type Write } from './newest.ts'
import type { ChannelRequest, NameValuePair } from './protocol.ts'
import { timed } from './timed.ts'

const SET_VALUE = 'tavo.qv.el.setValue'

/**
 * Writes values to the cache and, if there is one, to the Java layer. The name of each pair is replaced with its full
 * path. Values that the Java layer refuses do not stay in the cache; the response has an exception for each of them.
 */
export function setValue(
  pairs: NameValuePair | NameValuePair[],
  success: Callbacks<NameValuePair[] | ChannelRequest, unknown>,
  failed: Callbacks<NameValuePair[] | ChannelRequest, unknown>,
): void
export function setValue(base: unknown, property: string | number, value: unknown): void
export function setValue(...args: unknown[]): void {
  if (args.length !== 3) throw new ELException('Wrong number of arguments')
  const [target, second, third] = args
  if (isProperty(second)) writeProperty(target, second, third)
  else writeValues(asList(target) as NameValuePair[], callbackList(second), callbackList(third))
}

function writeProperty(base: unknown, property: string | number, value: unknown): void {
  try {
    timed(SET_VALUE, property, () => setProperty(base, property, value))
  } catch (exception) {
    logMessage(level.SEVERE, SET_VALUE, 'MSG_EXCEPTION', exception)
  }
}

function writeValues(pairs: NameValuePair[], success: Callback[], failed: Callback[]): void {
  perf.start(SET_VALUE, `for ${pairs.length}`)
  let terms: string[][]
  try {
    terms = pairs.map(expandName)
  } catch (exception) {
    perf.stop(SET_VALUE, `exception ${exception}`)
    logMessage(level.SEVERE, SET_VALUE, 'MSG_EXCEPTION', exception)
    callAll(failed, pairs, exception)
    return
  }
  const onSuccess = [() => perf.stop(SET_VALUE, 'success'), ...success]
  const onFailure = [() => perf.stop(SET_VALUE, 'failed'), ...failed]
  if (isJavaAvailable()) {
    const writes: Write[] = []
    let isAnswered = false
    const hear = (answer: unknown) => {
      const stored = pairs.filter(({ name }) => !isFailed(answer, name))
      // The page had given up, but the Java layer has stored the values after all.
      if (isAnswered) readAgain(stored.map(({ name }) => name))
      isAnswered = true
      const untold = writes.splice(0).filter(write => endWrite(write, stored.includes(write.pair)))
      if (untold.length > 0) notifyOfAnswers(getListOfTerms(untold.map(({ pair }) => pair.name)))
    }
    const send = () => askModel('setValue', [pairs], hear, [nvpSimulatedErrors, ...onSuccess], onFailure)
    // A value that cannot be cached may still be valid in the Java layer.
    writePairs(pairs, pair => writes.push(startWrite(pair)), [send], [send])
  } else {
    logMessage(level.WARNING, SET_VALUE, 'MSG_SKIP_REMOTE_WRITE')
    const notify = () => terms.forEach(notifyDataChangeListeners)
    setLocalValue(pairs, [notify, ...onSuccess], [notify, ...onFailure])
  }
}

/** Whether the Java layer has refused a value, or the request as a whole. */
function isFailed(answer: unknown, name: string): boolean {
  return isException(answer) || asList<any>(answer).some(pair => pair?.['.exception'] && pair.name === name)
}

/** Replaces the name of a pair with the one that the Java layer knows. Returns the terms that change with the value. */
function expandName(pair: NameValuePair): string[] {
  const expression = parse(pair.name)
  if (!expression.isPath()) throw new PropertyNotWritableException(pair.name)
  pair.name = expression.toContextFreeExpression()
  return expression.dependencies()
}

/** Creates or replaces a root variable and notifies the listeners of its name. */
export function setVariable(name: string, value: unknown): void {
  timed('tavo.qv.el.setVariable', name, () => {
    context.setVariable(name, value)
    notifyDataChangeListeners([name, ...forgetAnswers()])
  })
}
