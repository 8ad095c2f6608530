import { perf } from '#el'

/** Does the work as one block of the performance log, which ends also when the work fails. */
export async function timed<Result>(
  name: string,
  detail: string,
  work: () => Result,
): Promise<Awaited<Result>> {
  perf.start(name, detail)
  try {
    return await work()
  } finally {
    perf.stop(name, detail)
  }
}
