import { Deferred, type Promised } from '#base'
import {
  getLocalValue,
  getValue,
  invoke,
  level,
  type NameValuePair,
  nameRows,
  setValue,
  stringify,
  TreeNode,
} from '#el'
import { logMessage } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'

/** Represents an empty value when writing to the model. */
export const NULL_MARKER = { '.null': true }

/**
 * Reads expressions. Never rejects. The second value has one pair for each expression, in the same order. A value that
 * the model does not have is the null marker; one that could not be read is also marked as an exception.
 */
export function getElValue(
  expressions: string | string[],
  ignoreErrors = false,
): Promised<[request: unknown, values: NameValuePair[]], []> {
  const result = new Deferred<[unknown, NameValuePair[]], []>()
  // In a preview, an expression's value is its own text.
  if (modes.dtmode) return result.resolve(expressions, [{ name: '', value: expressions }])
  const names = [expressions].flat()
  const answer = (request: unknown, pairs: readonly NameValuePair[], failed = false) => {
    const answered = new Map(pairs.map(pair => [pair.name, pair]))
    const values = names.map(name => {
      const pair = answered.get(name)
      const isUnread = failed || Boolean(pair?.['.exception'])
      const value = (isUnread ? undefined : pair?.value) ?? getLocalValue(name) ?? NULL_MARKER
      return isUnread && value === NULL_MARKER ? { name, value, '.exception': true } : { name, value }
    })
    result.resolve(request, values)
  }
  getValue(
    names,
    // Without a list, the request still waits in a batch that a script has opened.
    (request, pairs) => (Array.isArray(pairs) ? answer(request, pairs) : answer(request, [], true)),
    (request, exception) => {
      logMessage(level.SEVERE, 'getElValue', 'MSG_GETVALUE_FAILED', names, stringify(exception))
      answer(request, [], true)
    },
    ignoreErrors,
  )
  return result
}

/** Writes to the model. Rejects with the request and the exception. */
export function setElValue(pairs: NameValuePair | NameValuePair[]): Promised {
  const result = new Deferred()
  if (modes.dtmode) return result.resolve()
  // The row of a collection refers to all other rows, so only its own values are written.
  const written = [pairs].flat().map(pair => {
    const { value } = pair
    return value instanceof TreeNode ? { ...pair, value: { ...value.getProvider() } } : pair
  })
  const names = written.map(pair => pair.name)
  setValue(
    written,
    (request, response) => result.resolve(request, response),
    (request, exception) => {
      // The values belong to the user, so they are not logged.
      logMessage(level.SEVERE, 'setElValue', 'MSG_SETVALUE_FAILED', names, stringify(exception))
      result.reject(request, exception)
    },
  )
  return result
}

/** Invokes a method of the Java layer. Resolves with its result. */
export function invokeEl(
  expression: string | null | undefined,
  params: readonly unknown[],
  _returnType?: string | null,
  paramTypes: readonly string[] = [],
): Promised {
  const result = new Deferred()
  if (!expression || modes.dtmode) return result.resolve()
  if (modes.forceMockData) {
    logMessage(level.INFO, 'invokeEl', 'MSG_ZOV_DO_NOT_CALL_TAVOQV_EL_INVOKE', expression)
    return result.resolve()
  }
  invoke(
    nameRows(expression),
    params,
    'void',
    paramTypes,
    (_request, response) => result.resolve(response),
    (_request, exception) => result.reject(exception),
  )
  return result
}

/** Returns the expressions in a text, without duplicates. */
export function getElsFromString(text: string | null | undefined): string[] {
  return [...new Set(text?.match(/[#$]\{.*?\}/g))]
}
