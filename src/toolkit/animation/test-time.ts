import { onTestFinished, vi } from 'vitest'
import type { KroContext } from '../display/context.ts'
import { testContext } from '../display/test-back-end.ts'

/** For tests: a drawing whose time passes as the test says. */
export function timedContext(): KroContext {
  vi.useFakeTimers()
  onTestFinished(() => {
    vi.useRealTimers()
  })
  return testContext().context
}
