import { perf } from '#el'

/** Runs a function as one block of the performance log. The block ends even if the function fails. */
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
