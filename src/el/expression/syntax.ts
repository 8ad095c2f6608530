import type { BinaryOperator } from './operators.ts'
import { escapeText } from './quoting.ts'

/** The parsed form of an expression text. */
export type Syntax =
  | { kind: 'constant'; value: Constant }
  /** A root variable and the properties that follow it, such as "bindings.emp.inputValue". */
  | { kind: 'variable'; path: string; names: string[] }
  /** The properties after a closing bracket, such as "name.first" in "rows[0].name.first". */
  | { kind: 'property'; base: Syntax; path: string; names: string[] }
  | { kind: 'index'; base: Syntax; index: Syntax }
  | { kind: 'call'; callee: Syntax; args: Syntax[] }
  | { kind: 'unary'; operator: string; apply: (value: unknown) => unknown; operand: Syntax }
  | { kind: 'binary'; operator: string; apply: BinaryOperator['apply']; left: Syntax; right: Syntax }
  | { kind: 'conditional'; condition: Syntax; then: Syntax; otherwise: Syntax }
  /** Literal text and embedded expressions, joined as text. */
  | { kind: 'text'; parts: Syntax[] }

export type Constant = string | number | boolean | null

/** Returns a constant as it is written in an expression. */
export function constantText(value: Constant): string {
  return typeof value === 'string' ? `"${escapeText(value)}"` : String(value)
}
