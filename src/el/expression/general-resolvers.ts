import { PropertyNotWritableException } from '../core/exceptions.ts'
import { BaseResolver } from './base-resolver.ts'
import type { ExpressionContext } from './context.ts'
import { isNullMarker, memberOf, setMember } from './members.ts'
import { ValueReference } from './value-reference.ts'

/** Resolves the elements of a list and its length. */
export class ArrayELResolver extends BaseResolver {
  isResolvable(base: unknown): boolean {
    return Array.isArray(base)
  }

  protected find(_context: ExpressionContext, base: unknown[], property: string): unknown {
    return memberOf(base, property)
  }

  protected store(_context: ExpressionContext, base: unknown[], property: string, value: unknown): void {
    // The Java layer returns the length like any other value, so it is also cached like one.
    if (property === 'length') base.length = Number(value)
    else if (/^(0|[1-9]\d*)$/.test(property)) base[Number(property)] = value
    else throw new PropertyNotWritableException(property)
  }

  override getCommonPropertyType(_context: ExpressionContext, base: unknown): string | null {
    return this.isResolvable(base) ? 'number' : null
  }

  override getFeatureDescriptors(): null {
    return null
  }
}

/** Resolves the members of a record. */
export class MapELResolver extends BaseResolver {
  isResolvable(base: unknown): boolean {
    return typeof base === 'object' && base !== null
  }

  protected find(_context: ExpressionContext, base: object, property: string): unknown {
    const value = memberOf(base, property)
    // A plain record can be used where a path expects a row with its bindings.
    if (property === 'bindings') return value ?? base
    // In the Java layer, every member of null is null. The same applies to a value that is known to be null.
    return value === undefined && isNullMarker(base) ? base : value
  }

  protected store(_context: ExpressionContext, base: object, property: string, value: unknown): void {
    setMember(base, property, value)
  }
}

/** Resolves the root variables. The alias of a cached row resolves to that row. */
export class RootPropertyELResolver extends BaseResolver {
  isResolvable(base: unknown): boolean {
    return base === null || base === undefined
  }

  protected find(context: ExpressionContext, _base: null, property: string): unknown {
    const value = context.getVariableMapper().resolveVariable(property)
    const path = memberOf(value, '.weakref')
    if (typeof path !== 'string') return value
    try {
      return new ValueReference(context, path, false).resolve()
    } catch {
      return undefined
    }
  }

  protected store(context: ExpressionContext, _base: null, property: string, value: unknown): void {
    context.getVariableMapper().setVariable(property, value)
  }

  protected override findTyped(context: ExpressionContext, _base: null, property: string): unknown {
    return context.getVariableMapper().resolveVariable(property)
  }

  override getCommonPropertyType(_context: ExpressionContext, base: unknown): string | null {
    return this.isResolvable(base) ? 'string' : null
  }

  override getFeatureDescriptors(): null {
    return null
  }
}
