import {
  PropertyNotFoundException,
  PropertyNotWritableException,
  UnsupportedOperationException,
} from '../core/exceptions.ts'
import type { ELResolver, ExpressionContext, MemberResolver } from './context.ts'

/** Asks its resolvers in turn until one of them claims the property. */
export class CompositeELResolver implements ELResolver {
  resolvers: MemberResolver[] = []

  add(resolver: MemberResolver): void {
    this.#enter(resolver, false)
  }

  /** Adds a resolver that can be removed again. */
  registerELResolver(resolver: MemberResolver): void {
    this.#enter(resolver, true)
  }

  unregisterELResolver(resolver: MemberResolver): void {
    if (!resolver) throw new Error('resolver can not be null')
    if (!this.resolvers.includes(resolver)) return
    if (!resolver.temporary) throw new Error('can not remove a non-temporary resolver.')
    this.resolvers = this.resolvers.filter(other => other !== resolver)
  }

  getCommonPropertyType(context: ExpressionContext, base: unknown): string | null {
    let type: string | null = null
    for (const resolver of this.resolvers) {
      type = resolver.getCommonPropertyType(context, base)
      if (type !== null && context.isPropertyResolved()) break
    }
    return type
  }

  getFeatureDescriptors(): never {
    throw new UnsupportedOperationException('UnsupportedOperationException - getCommonPropertyType')
  }

  getType(context: ExpressionContext, base: unknown, property: unknown): string | null {
    return this.#ask(context, resolver => resolver.getType(context, base, property)) ?? null
  }

  /** Called for each step of each path of each row, so it creates neither closures nor iterators. */
  getValue(context: ExpressionContext, base: unknown, property: unknown): unknown {
    context.setPropertyResolved(false)
    for (let next = 0; next < this.resolvers.length; next++) {
      const resolver = this.resolvers[next]!
      if (resolver.isResolvable?.(base) === false) continue
      const value = resolver.getValue(context, base, property)
      if (context.isPropertyResolved()) return value
    }
    throw new PropertyNotFoundException()
  }

  isReadOnly(context: ExpressionContext, base: unknown, property: unknown): boolean {
    return this.#ask(context, resolver => resolver.isReadOnly(context, base, property)) ?? false
  }

  setValue(context: ExpressionContext, base: unknown, property: unknown, value: unknown): void {
    this.#ask(context, resolver => resolver.setValue(context, base, property, value))
    if (!context.isPropertyResolved()) throw new PropertyNotWritableException(String(property))
  }

  invoke(
    context: ExpressionContext,
    base: unknown,
    method: unknown,
    types: unknown,
    params: unknown,
  ): unknown {
    return this.#ask(context, resolver => resolver.invoke?.(context, base, method, types, params))
  }

  #enter(resolver: MemberResolver, temporary: boolean): void {
    if (!resolver) throw new Error('resolver can not be null')
    resolver.temporary = temporary
    this.resolvers.push(resolver)
  }

  /** Returns the answer of the resolver that claims the property, or of the last one if none does. */
  #ask<Answer>(
    context: ExpressionContext,
    question: (resolver: MemberResolver) => Answer,
  ): Answer | undefined {
    context.setPropertyResolved(false)
    let answer: Answer | undefined
    for (const resolver of this.resolvers) {
      answer = question(resolver)
      if (context.isPropertyResolved()) break
    }
    return answer
  }
}
