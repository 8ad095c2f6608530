import type { KroContext } from './context.ts'
import { KroObj } from './obj.ts'

export const KroInterpolator = {
  interpolate(
    _context: KroContext | undefined,
    _type: string,
    _start: unknown,
    _destination: unknown,
    _progress: number,
  ): unknown {
    throw new Error('not built yet')
  },
}
KroObj.createSubclass(KroInterpolator, KroObj, 'KroInterpolator')
