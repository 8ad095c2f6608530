import { bench, describe } from 'vitest'
import { context, processDataChangeEvent } from './index.ts'

/** Creates an event that changes many rows, with names as the Java layer writes them. */
function eventOf(changes: number) {
  const names = Array.from({ length: changes }, (_, at) => `bindings.sheet.cells.c${at}.value`)
  return { variableChanges: Object.fromEntries(names.map((name, at) => [name, at])) }
}

describe('a data-change event against 5,000 aliases: ten times the changes, ten times the time', () => {
  console.log = () => {}
  for (let at = 0; at < 5_000; at++) context.addCompressedReference(`bindings.sheet.cells.c${at}`)
  for (const changes of [1_000, 10_000]) {
    const event = eventOf(changes)
    bench(`${changes} changes`, () => processDataChangeEvent(event))
  }
})
