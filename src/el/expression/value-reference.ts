import type { ExpressionContext } from './context.ts'

/** A path taken apart into the value that holds its last property, and that property. */
export class ValueReference {
  baseObject: unknown = null
  baseName = ''
  propertyObject: unknown
  propertyName = ''

  constructor(_context: ExpressionContext, _path: string, _autoCreate: boolean) {}

  /** The value of the whole path; absent when it cannot be resolved. */
  resolve(): unknown {
    throw new Error('not built yet')
  }

  isBaseObjectResolved(): boolean {
    return this.baseObject !== null
  }

  isPropertyObjectResolved(): boolean {
    return this.propertyObject !== undefined
  }
}
