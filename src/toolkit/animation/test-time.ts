import { onTestFinished, vi } from 'vitest'
import type { KroContext } from '../display/context.ts'
import { testContext } from '../display/test-back-end.ts'

/** Creates a context with fake timers, for tests. */
export function timedContext(): KroContext {
  vi.useFakeTimers()
  onTestFinished(() => {
    vi.useRealTimers()
  })
  return testContext().context
}
