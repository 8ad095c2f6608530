import { perf } from '../core/perf.ts'

/** Runs a step as a performance block, which ends even if the step throws. */
export function timed<Result>(name: string, detail: string | number | undefined, step: () => Result): Result {
  perf.start(name, detail)
  try {
    return step()
  } finally {
    perf.stop(name, detail)
  }
}
