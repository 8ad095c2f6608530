import type { Promised } from '#base'

/** Loads and runs a script of the package, once. It has run, or failed, when the call returns. */
export function includeJs(_path: string): Promised<[], []> {
  throw new Error('not built yet')
}
