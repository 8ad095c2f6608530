import { Deferred, isPromise, type Promised, settled } from '#base'
import { TreeNodeIterator } from '#el'
import { logMissingRows } from '../platform/log-message.ts'

type Resolver = (item: any, index: number) => unknown
type Answers = Promised<[answers: unknown[]]>

/**
 * Runs a step for each item or row. Each step waits for the promise of the previous one. Resolves with the results of
 * all steps; when a step fails, the run ends and is rejected with its reason.
 */
export function serialResolve(items: readonly unknown[] | TreeNodeIterator, resolver: Resolver): Answers {
  if (items instanceof TreeNodeIterator) return iteratorResolve(items, resolver)
  return runSteps((count, step, end) => {
    if (count === items.length) end()
    else step(() => resolver(items[count], count))
  })
}

/** Like {@link serialResolve}, for up to `maximum` rows; 0 means all. Rows that are not cached are fetched. */
export function iteratorResolve(rows: TreeNodeIterator, resolver: Resolver, maximum = 0): Answers {
  return runSteps((count, step, end, fail) => {
    const untouched = rows.getCurrentKey() === null
    const hasNext = untouched ? rows.treeNodeBindings.keys.length > 0 : rows.hasNext()
    if (!hasNext || (maximum > 0 && count === maximum)) return end()
    rows[count === 0 ? 'first' : 'next'](
      (_request, [pair]) => step(() => resolver(pair!.value, rows.getCurrentIndex())),
      (request, response) => {
        logMissingRows('resolveNext', request, response)
        fail(request, response)
      },
    )
  })
}

type Next = (
  count: number,
  step: (work: () => unknown) => void,
  end: () => void,
  fail: (...reason: unknown[]) => void,
) => void

/** Runs the steps in a loop instead of recursively, as thousands of rows may be available at once. */
function runSteps(next: Next): Answers {
  const result = new Deferred<[unknown[]]>()
  const answers: unknown[] = []
  const fail = (...reason: unknown[]) => result.reject(...reason)
  const end = () => result.resolve(answers)
  let isDue = false
  let isRunning = false

  const goOn = () => {
    isDue = true
    if (isRunning) return
    isRunning = true
    while (isDue) {
      isDue = false
      next(answers.length, step, end, fail)
    }
    isRunning = false
  }
  const collect = (answer: unknown) => {
    answers.push(answer)
    goOn()
  }
  const step = (work: () => unknown) => {
    try {
      const answer = work()
      if (isPromise(answer)) settled(answer, collect, fail)
      else collect(answer)
    } catch (error) {
      fail(error)
    }
  }

  goOn()
  return result
}
