/** What an expression is evaluated against: the root variables, and the resolvers that follow paths from them. */
export interface ExpressionContext {
  getELResolver(): ELResolver
  getVariableMapper(): VariableMapper
  /** Expands a name that begins with the alias of a row, such as "_3.name". */
  uncompressReference(name: string): string
  /** Called by a resolver to claim a property. There is only one flag, so set it after any nested evaluation. */
  setPropertyResolved(resolved: boolean): void
  isPropertyResolved(): boolean
  /** Set while missing values count as null, because the Java layer has already been asked for them. */
  isAnswered?: boolean
}

export interface VariableMapper {
  resolveVariable(name: string): unknown
  setVariable(name: string, value: unknown): unknown
}

/** Resolves one step of a path: `property` of `base`. Without a base, the property is the name of a root variable. */
export interface ELResolver {
  getCommonPropertyType(context: ExpressionContext, base: unknown): string | null
  getFeatureDescriptors(context: ExpressionContext, base: unknown): null
  getType(context: ExpressionContext, base: unknown, property: unknown): string | null
  getValue(context: ExpressionContext, base: unknown, property: unknown): unknown
  isReadOnly(context: ExpressionContext, base: unknown, property: unknown): boolean
  setValue(context: ExpressionContext, base: unknown, property: unknown, value: unknown): void
}

/** A resolver for one kind of base. It claims a property by setting the context's flag; else the next one is asked. */
export interface MemberResolver extends ELResolver {
  /** Whether the resolver can be removed from the composite. */
  temporary: boolean
  /** Whether the resolver handles a base. Resolvers of scripts may omit this method, and are then always asked. */
  isResolvable?(base: unknown): boolean
  invoke?(
    context: ExpressionContext,
    base: unknown,
    method: unknown,
    types: unknown,
    params: unknown,
  ): unknown
}
