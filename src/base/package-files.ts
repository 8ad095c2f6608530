import { Deferred, type Promised } from './deferred.ts'

type Text = Promised<[text: string], [reason: unknown]>

/** Files that somebody will need soon, by path. */
const begun = new Map<string, Text>()

/** Begins to read a file, so that whoever reads it next waits less, or not at all. */
export function readAhead(path: string): Text {
  const text = request(path, false)
  begun.set(path, text)
  // It is tried again for whoever needs it.
  return text.fail(() => begun.delete(path))
}

/** What is wrong with a file that is there, but says nothing. */
export const EMPTY = 'Empty response'

/**
 * Reads a text file of the application package. Asked to wait, it has the text, or the reason why not, when it
 * returns. A missing or empty file, and an error page in its place, are failures.
 */
export function readText(path: string, { wait = false } = {}): Text {
  const text = begun.get(path)
  return text && (!wait || text.state() === 'resolved') ? text : request(path, wait)
}

function request(path: string, wait: boolean): Text {
  const result = new Deferred<[string], [unknown]>()
  // Not `fetch`: it reads no files of a package that has no server, and cannot wait.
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

/** Reads a file and makes something of its text. A text that is refused by throwing is a failure. */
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
