import { onTestFinished } from 'vitest'
import { KroObj } from './obj.ts'

/** For tests: replaces the class of this type name until the test ends. */
export function standInFor(typeName: string, type: object): void {
  const { owner } = KroObj
  const real = owner[typeName]
  KroObj.createSubclass(type, undefined, typeName)
  onTestFinished(() => {
    if (real) owner[typeName] = real
    else delete owner[typeName]
  })
}
