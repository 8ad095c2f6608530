/** What an expression is evaluated against: the root variables, and the resolvers that walk on from them. */
export interface ExpressionContext {
  getELResolver(): ELResolver
  getVariableMapper(): VariableMapper
  /** Expands a name that begins with the alias of a row, such as "_3.name". */
  uncompressReference(name: string): string
  /** How a resolver says that it has taken a property. There is one flag: set it after nested work is done. */
  setPropertyResolved(resolved: boolean): void
  isPropertyResolved(): boolean
  /** Set while what is not there counts as null, as the Java layer has been asked for it. */
  isAnswered?: boolean
}

export interface VariableMapper {
  resolveVariable(name: string): unknown
  setVariable(name: string, value: unknown): unknown
}

/** Answers one step of a path: `property` of `base`. An absent base asks for a root variable. */
export interface ELResolver {
  getCommonPropertyType(context: ExpressionContext, base: unknown): string | null
  getFeatureDescriptors(context: ExpressionContext, base: unknown): null
  getType(context: ExpressionContext, base: unknown, property: unknown): string | null
  getValue(context: ExpressionContext, base: unknown, property: unknown): unknown
  isReadOnly(context: ExpressionContext, base: unknown, property: unknown): boolean
  setValue(context: ExpressionContext, base: unknown, property: unknown, value: unknown): void
}

/** A resolver for one kind of base. It claims a property through the context's flag; else the next one is asked. */
export interface MemberResolver extends ELResolver {
  /** Whether the composite lets go of it again. */
  temporary: boolean
  /** Whether it knows bases of that kind. Those that scripts enter may leave it to their answers. */
  isResolvable?(base: unknown): boolean
  invoke?(
    context: ExpressionContext,
    base: unknown,
    method: unknown,
    types: unknown,
    params: unknown,
  ): unknown
}
