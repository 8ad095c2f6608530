import { Deferred, type Promised } from './deferred.ts'

type Text = Promised<[text: string], [reason: unknown]>

/** The files that were requested ahead of time, by path. */
const begun = new Map<string, Text>()

/** Starts to read a file before it is needed, so that the next read waits less, or not at all. */
export function readAhead(path: string): Text {
  const text = request(path, false)
  begun.set(path, text)
  // The next read tries again.
  return text.fail(() => begun.delete(path))
}

/** The reason for rejecting a file that exists but is empty. */
export const EMPTY = 'Empty response'

/**
 * Reads a text file of the application package. With `wait` the read is synchronous: the result is settled when the
 * function returns. Rejects when the file is missing or empty, and when the server responds with an error page.
 */
export function readText(path: string, { wait = false } = {}): Text {
  const text = begun.get(path)
  return text && (!wait || text.state() === 'resolved') ? text : request(path, wait)
}

function request(path: string, wait: boolean): Text {
  const result = new Deferred<[string], [unknown]>()
  // Not `fetch`: it can neither read the files of a package without a server nor run synchronously.
  const request = new XMLHttpRequest()
  request.onload = () => {
    const { responseText, status } = request
    if (status >= 400) result.reject(`HTTP status ${status}`)
    else if (responseText === '') result.reject(EMPTY)
    else result.resolve(responseText)
  }
  request.onerror = () => result.reject('The file cannot be read.')
  try {
    request.open('GET', path, !wait)
    request.overrideMimeType('text/plain')
    request.send()
  } catch (error) {
    result.reject(error)
  }
  return result
}

/** Reads a file and converts its text. Rejects when `make` throws. */
export function readAs<Value>(
  path: string,
  make: (text: string) => Value,
  options?: { wait: boolean },
): Promised<[value: Value], [reason: unknown]> {
  const result = new Deferred<[Value], [unknown]>()
  readText(path, options)
    .done(text => {
      try {
        result.resolve(make(text))
      } catch (error) {
        result.reject(error)
      }
    })
    .fail(reason => result.reject(reason))
  return result
}

export function readJson(
  path: string,
  options?: { wait: boolean },
): Promised<[value: any], [reason: unknown]> {
  return readAs(path, JSON.parse, options)
}
