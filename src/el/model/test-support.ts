import { vi } from 'vitest'
import infoTexts from '../../resource/TAVOInfoBundle.json' with { type: 'json' }
import { bundles } from '../core/message-bundles.ts'

type Callback = (request: any, response: any) => void

/** Returns the response of a call with callbacks: `await answer((done, failed) => getValue('#{a}', done, failed))`. */
export function answer(ask: (done: Callback, failed: Callback) => void): Promise<any> {
  return new Promise((resolve, reject) =>
    ask(
      (_, response) => resolve(response),
      (_, error) => reject(error),
    ),
  )
}

/** Returns a list to which the framework's log messages are added from now on, with the texts of the catalog. */
export function captureLog(): string[] {
  const lines: string[] = []
  bundles['TAVOInfoBundle'] = infoTexts
  vi.spyOn(console, 'log').mockImplementation(line => lines.push(line))
  return lines
}
