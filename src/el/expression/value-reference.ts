import { IllegalArgumentException, PropertyNotWritableException } from '../core/exceptions.ts'
import type { ExpressionContext } from './context.ts'
import { resolvePath } from './evaluation.ts'
import { asFragment } from './fragments.ts'
import { isNullMarker } from './members.ts'
import { parse } from './parser.ts'

/** A path taken apart into the value that holds its last property, and the name of that property. */
export class ValueReference {
  readonly context: ExpressionContext
  readonly expression: string | null = null
  readonly baseObject: unknown = null
  readonly baseName: string = ''
  readonly propertyName: string
  /** The value of the whole path, once resolved. */
  propertyObject: unknown
  readonly #keys: readonly string[] = []

  /** Resolves all but the last name of the path. With `autoCreate` the records that it lacks are made. */
  constructor(context: ExpressionContext, path: string, autoCreate: boolean)
  constructor(context: ExpressionContext, base: unknown, property: string, autoCreate: boolean)
  constructor(...args: any[]) {
    const [context, target, property] = args
    this.context = context
    if (args.length === 4) {
      this.baseObject = target
      this.propertyName = property
      this.propertyObject = context.getELResolver().getValue(context, target, property)
    } else if (args.length === 3) {
      const names = parse(`#{${context.uncompressReference(target)}}`).placeKeys(context)
      if (!names) throw new PropertyNotWritableException(target)
      const keys = property ? placeOfInput(names, context) : names
      const baseKeys = keys.slice(0, -1)
      this.expression = target
      this.#keys = keys
      this.propertyName = keys.at(-1)!
      this.baseName = baseKeys.at(-1) ?? ''
      if (property) this.baseObject = createRecords(baseKeys, context)
      else if (baseKeys.length > 0) this.baseObject = resolvePath(baseKeys, context, this.baseName)
    } else throw new IllegalArgumentException(`invalid argument set - ${args.length}`)
  }

  /** The value of the whole path; absent when it cannot be resolved. */
  resolve(): unknown {
    try {
      this.propertyObject = resolvePath(this.#keys, this.context, '')
    } catch {
      this.propertyObject = undefined
    }
    return this.propertyObject
  }

  isBaseObjectResolved(): boolean {
    return this.baseObject !== null
  }

  isPropertyObjectResolved(): boolean {
    return this.propertyObject !== undefined
  }
}

/** A plain value is its own input value: writing that puts another in its place. */
function placeOfInput(names: string[], context: ExpressionContext): string[] {
  if (names.length < 2 || names.at(-1) !== 'inputValue') return names
  const owner = names.slice(0, -1)
  try {
    const value = resolvePath(owner, context, '')
    return typeof value === 'object' && value !== null && !isNullMarker(value) ? names : owner
  } catch {
    return names
  }
}

/** Walks to the last record and makes those that are missing; null for a path of no names. */
function createRecords(names: readonly string[], context: ExpressionContext): unknown {
  const resolver = context.getELResolver()
  let base: unknown = null
  for (const name of names) {
    let next: unknown = null
    try {
      next = resolver.getValue(context, base, name)
    } catch {
      // It is made below.
    }
    if (next === null || isNullMarker(next)) {
      next = asFragment({})
      resolver.setValue(context, base, name, next)
    }
    base = next
  }
  return base
}
