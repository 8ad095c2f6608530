import { genericLog } from './logger.ts'

const MAX_STACK_DEPTH = 20

/** Throws an error if a condition does not hold, after logging it and showing it in an alert. */
export function assert(condition: unknown, message: string): asserts condition {
  if (condition) return
  const error = new Error(`Assertion failed: ${message} -- See assertion log for stack trace.`)
  // The first two lines are the message and this function.
  const trace = error.stack?.split('\n').slice(2, 2 + MAX_STACK_DEPTH) ?? []
  const report = [`Assertion failed: ${message}`, 'Stack Trace:', ...trace].join('\n')
  alert(`Carousel Assertion:\n${report}`)
  genericLog('[ASSERT]', report)
  throw error
}
