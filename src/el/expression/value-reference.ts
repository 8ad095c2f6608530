import { IllegalArgumentException, PropertyNotWritableException } from '../core/exceptions.ts'
import type { ExpressionContext } from './context.ts'
import { resolvePath } from './evaluation.ts'
import { asFragment } from './fragments.ts'
import { isNullMarker } from './members.ts'
import { parse } from './parser.ts'

/** A path, split into the value that holds its last property and the name of that property. */
export class ValueReference {
  readonly context: ExpressionContext
  readonly expression: string | null = null
  readonly baseObject: unknown = null
  readonly baseName: string = ''
  readonly propertyName: string
  /** The value of the whole path, once resolved. */
  propertyObject: unknown
  readonly #keys: readonly string[] = []

  /** Resolves all but the last name of the path. With `autoCreate`, missing records are created. */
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

  /** Resolves the whole path. Returns undefined if that is not possible. */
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

/** Returns the keys to write to. The `inputValue` of a plain value is the value itself, so the value is replaced. */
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

/** Follows a path to its last record and creates those that are missing. Returns null for an empty path. */
function createRecords(names: readonly string[], context: ExpressionContext): unknown {
  const resolver = context.getELResolver()
  let base: unknown = null
  for (const name of names) {
    let next: unknown = null
    try {
      next = resolver.getValue(context, base, name)
    } catch {
      // It is created below.
    }
    if (next === null || isNullMarker(next)) {
      next = asFragment({})
      resolver.setValue(context, base, name, next)
    }
    base = next
  }
  return base
}
