import type { ExpressionContext } from './context.ts'

/** A parsed expression text. */
export class ELExpression {
  evaluate(_context: ExpressionContext): unknown {
    throw new Error('not built yet')
  }

  /** The expression without its delimiters. */
  toString(): string {
    throw new Error('not built yet')
  }

  /** The expression between "#{" and "}", with rows named by their full paths. */
  toContextFreeExpression(): string {
    throw new Error('not built yet')
  }

  /** The paths and calls that the value depends on. */
  dependencies(): string[] {
    throw new Error('not built yet')
  }

  /** True for more than one value or name. */
  isComplexExpression(): boolean {
    throw new Error('not built yet')
  }

  isReadOnly(): boolean {
    throw new Error('not built yet')
  }
}
