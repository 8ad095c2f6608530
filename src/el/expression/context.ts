/** What the parts of an expression are asked of: the root variables, and the resolvers that know the rest. */
export interface ExpressionContext {
  getELResolver(): ELResolver
  getVariableMapper(): VariableMapper
  /** Defines or replaces a root variable. */
  setVariable(name: string, value: unknown): unknown
  /** Expands a name that begins with the alias of a row, such as "_3.name". */
  uncompressReference(name: string): string
  /** How a resolver says that it answered. One flag for all: set it after nested work is done. */
  setPropertyResolved(resolved: boolean): void
  isPropertyResolved(): boolean
}

export interface VariableMapper {
  resolveVariable(name: string): unknown
  setVariable(name: string, value: unknown): unknown
}

/**
 * Answers one step of a path: `property` of `base`, where an absent base means a root variable. A resolver claims a
 * step by setting the context's property-resolved flag, and leaves the flag alone for a base that is not its own.
 */
export interface ELResolver {
  readOnly: boolean
  /** Set by the composite: whether the resolver may be taken out again. */
  temporary: boolean
  getCommonPropertyType(context: ExpressionContext, base: unknown): string | null
  getFeatureDescriptors(context: ExpressionContext, base: unknown): null
  getType(context: ExpressionContext, base: unknown, property: unknown): string | null
  getValue(context: ExpressionContext, base: unknown, property: unknown): unknown
  isReadOnly(context: ExpressionContext, base: unknown, property: unknown): boolean
  setValue(context: ExpressionContext, base: unknown, property: unknown, value: unknown): void
}
