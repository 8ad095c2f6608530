import type { ExpressionContext } from './context.ts'
import type { ELExpression } from './expression.ts'
import { parse } from './parser.ts'
import { ValueReference } from './value-reference.ts'

/** An expression that can be written as well as read. */
export class ValueExpression {
  readonly expression: ELExpression | null
  readonly expectedType: string

  constructor(_context: ExpressionContext, expression: ELExpression | null, expectedType = 'object') {
    this.expression = expression
    this.expectedType = expectedType
  }

  getValue(context: ExpressionContext): unknown {
    return this.expression ? this.expression.evaluate(context) : null
  }

  isReadOnly(_context: ExpressionContext): boolean {
    return this.expression ? this.expression.isReadOnly() : true
  }

  /** Writes the value, and creates the records that the path lacks. */
  setValue(_context: ExpressionContext, _value: unknown): void {
    throw new Error('not built yet')
  }

  getValueReference(context: ExpressionContext, autoCreate: boolean): ValueReference {
    return new ValueReference(context, String(this.expression), autoCreate)
  }
}

export class JavaScriptExpressionFactory {
  createValueExpression(context: ExpressionContext, text: string, expectedType?: string): ValueExpression {
    return new ValueExpression(context, parse(text), expectedType)
  }
}
