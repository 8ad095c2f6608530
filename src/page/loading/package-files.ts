import { Deferred, type Promised } from '#base'

/**
 * Reads a text file of the application package. Asked to wait, it has the text, or the reason why not, when it
 * returns. A missing or empty file, and an error page in its place, are failures.
 */
export function readText(path: string, { wait = false } = {}): Promised<[text: string], [reason: unknown]> {
  const result = new Deferred<[string], [unknown]>()
  // Not `fetch`: it reads no files of a package that has no server, and cannot wait.
  const request = new XMLHttpRequest()
  request.onload = () => {
    const { responseText, status } = request
    if (status >= 400) result.reject(`HTTP status ${status}`)
    else if (responseText === '') result.reject('Empty response')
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
