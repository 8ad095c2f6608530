import { PropertyNotWritableException } from '../core/exceptions.ts'
import type { ExpressionContext } from './context.ts'
import type { ELExpression } from './expression.ts'
import { parse } from './parser.ts'
import { ValueReference } from './value-reference.ts'

/** An expression that can be written as well as read. */
export class ValueExpression {
  readonly context: ExpressionContext
  readonly expression: ELExpression | null
  readonly expectedType: string

  constructor(context: ExpressionContext, expression: ELExpression | null = null, expectedType = 'object') {
    this.context = context
    this.expression = expression
    this.expectedType = expectedType
  }

  getExpectedType(): string {
    return this.expectedType
  }

  getType(context: ExpressionContext): string {
    return typeof this.getValue(context)
  }

  getValue(context: ExpressionContext): unknown {
    return this.expression ? this.expression.evaluate(context) : null
  }

  isReadOnly(_context: ExpressionContext): boolean {
    return this.expression?.isReadOnly() ?? true
  }

  /** Writes the value. Missing records on the path to it are created. */
  setValue(context: ExpressionContext, value: unknown): void {
    if (this.isReadOnly(context)) throw new PropertyNotWritableException(String(this.expression))
    const { baseObject, propertyName } = this.getValueReference(context, true)
    context.getELResolver().setValue(context, baseObject, propertyName, value)
  }

  getValueReference(context: ExpressionContext, autoCreate: boolean): ValueReference {
    return new ValueReference(context, String(this.expression), autoCreate)
  }
}

/** Creates value expressions. The other kinds are not supported, because there are no local methods. */
export class JavaScriptExpressionFactory {
  readonly properties: unknown

  constructor(properties?: unknown) {
    this.properties = properties
  }

  coerceToType<Value>(value: Value): Value {
    return value
  }

  createMethodExpression(): null {
    return null
  }

  createObjectExpression(): null {
    return null
  }

  /** Without a text, returns a read-only blank. */
  createValueExpression(context: ExpressionContext, text?: string, expectedType?: string): ValueExpression {
    return new ValueExpression(context, parse(text ?? ' '), expectedType)
  }
}
