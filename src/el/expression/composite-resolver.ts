import type { ELResolver, ExpressionContext } from './context.ts'

/** Asks its members in turn until one claims the step. */
export class CompositeELResolver implements ELResolver {
  readOnly = false
  temporary = false
  readonly resolvers: ELResolver[] = []

  add(resolver: ELResolver): void {
    this.resolvers.push(resolver)
  }

  getCommonPropertyType(_context: ExpressionContext, _base: unknown): string | null {
    throw new Error('not built yet')
  }

  getFeatureDescriptors(): never {
    throw new Error('not built yet')
  }

  getType(_context: ExpressionContext, _base: unknown, _property: unknown): string | null {
    throw new Error('not built yet')
  }

  getValue(_context: ExpressionContext, _base: unknown, _property: unknown): unknown {
    throw new Error('not built yet')
  }

  isReadOnly(): boolean {
    throw new Error('not built yet')
  }

  setValue(_context: ExpressionContext, _base: unknown, _property: unknown, _value: unknown): void {
    throw new Error('not built yet')
  }
}

/** The resolvers of a context in their order: rows first, then lists and records, root variables last. */
export function createResolverChain(): CompositeELResolver {
  return new CompositeELResolver()
}
