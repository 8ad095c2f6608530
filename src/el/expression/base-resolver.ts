import {
  NullPointerException,
  PropertyNotWritableException,
  UnsupportedOperationException,
} from '../core/exceptions.ts'
import type { ExpressionContext, MemberResolver } from './context.ts'

/** The rules common to all resolvers of the chain. Subclasses define how a property is found and stored. */
export abstract class BaseResolver implements MemberResolver {
  readonly readOnly: boolean
  temporary = false

  constructor(readOnly = false) {
    this.readOnly = readOnly
  }

  abstract isResolvable(base: unknown): boolean
  /** Returns the value of a property, or undefined if there is none, so that the next resolver is asked. */
  protected abstract find(context: ExpressionContext, base: any, property: string): unknown
  protected abstract store(context: ExpressionContext, base: any, property: string, value: unknown): void

  /** Returns the value from which `getType` takes the type of a property. */
  protected findTyped(context: ExpressionContext, base: any, property: string): unknown {
    return this.find(context, base, property)
  }

  getValue(context: ExpressionContext, base: unknown, property: unknown): unknown {
    requireContext(context)
    if (!this.isResolvable(base)) return null
    const value = this.find(context, base, String(property))
    context.setPropertyResolved(value !== undefined)
    return value
  }

  setValue(context: ExpressionContext, base: unknown, property: unknown, value: unknown): void {
    requireContext(context)
    if (!this.isResolvable(base)) return
    if (this.readOnly) throw new PropertyNotWritableException('resolver is read-only')
    this.store(context, base, String(property), value)
    context.setPropertyResolved(true)
  }

  getType(context: ExpressionContext, base: unknown, property: unknown): string | null {
    requireContext(context)
    if (!this.isResolvable(base)) return null
    const type = typeof this.findTyped(context, base, String(property))
    context.setPropertyResolved(true)
    return type
  }

  isReadOnly(context: ExpressionContext, base: unknown, _property: unknown): boolean {
    requireContext(context)
    if (this.isResolvable(base)) context.setPropertyResolved(true)
    return this.readOnly
  }

  getCommonPropertyType(_context: ExpressionContext, base: unknown): string | null {
    return this.isResolvable(base) ? typeof base : null
  }

  getFeatureDescriptors(_context: ExpressionContext, _base: unknown): null {
    throw new UnsupportedOperationException('feature descriptions not available')
  }
}

function requireContext(context: ExpressionContext | null | undefined): void {
  if (!context) throw new NullPointerException('context is null')
}
