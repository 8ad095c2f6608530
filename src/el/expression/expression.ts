import type { ExpressionContext } from './context.ts'
import { evaluateKey, evaluateSyntax } from './evaluation.ts'
import { localModel, type RowNode } from './local-model.ts'
import { render } from './rendering.ts'
import type { Syntax } from './syntax.ts'

/** What the value of an expression depends on: a path or a call. */
export interface Term {
  /** The path of the row that the term belongs to, or undefined outside rows. */
  row: string | undefined
  /** The path within the row, or the whole path outside rows. */
  name: string
}

/** A parsed expression. It is immutable, so all users of the same text share one instance. */
export class ELExpression {
  readonly #syntax: Syntax

  constructor(syntax: Syntax) {
    this.#syntax = syntax
  }

  evaluate(context: ExpressionContext): unknown {
    const value = evaluateSyntax(this.#syntax, context)
    return value === null && isSum(this.#syntax) ? '' : value
  }

  /** Returns the expression without its delimiters. */
  toString(): string {
    return this.getStringRepresentation(false)
  }

  /** Returns the expression between "#{" and "}", with rows named by their full paths. */
  toContextFreeExpression(): string {
    return `#{${localModel.uncompressReference(this.getStringRepresentation(true))}}`
  }

  /** Returns the expression without its delimiters. With `isContextFree`, rows are named by their full paths. */
  getStringRepresentation(isContextFree: boolean): string {
    return render(this.#syntax, new Set(), isContextFree ? nameRow : undefined)
  }

  /** Does the same as {@link toString}. This is the name that page scripts use. */
  getExpressionString(): string {
    return this.toString()
  }

  /** Returns the paths and calls that the value depends on, sorted. Rows are named by their full paths. */
  dependencies(): string[] {
    const terms = new Set<string>()
    render(this.#syntax, terms, nameRow)
    return [...terms].sort()
  }

  /**
   * Returns the same terms as {@link dependencies}, in a form for lists, which need them for each of thousands of rows:
   * the terms are not sorted, and those of a row share the text of its path.
   */
  findTerms(): Term[] {
    if (this.#syntax.kind === 'variable') return [findTerm(this.#syntax.path)]
    const rows = new Set<string>()
    const terms = new Set<string>()
    render(this.#syntax, terms, path => {
      const term = findTerm(path)
      if (term.row !== undefined) rows.add(term.row)
      return textOfTerm(term)
    })
    return Array.from(terms, text => {
      const row = [...rows].find(row => text.startsWith(`${row}.`))
      return { row, name: row === undefined ? text : text.slice(row.length + 1) }
    })
  }

  /**
   * Returns an expression for the same text, in which a mark precedes and follows each value of the model. Texts of the
   * page document have no marks, even if they depend on a condition. Nor has a value that is the whole text.
   */
  markValues(mark: string): string {
    const isValue = !isText(this.#syntax) && this.#syntax.kind !== 'conditional'
    const marked = isValue ? this.#syntax : markValues(this.#syntax, { kind: 'constant', value: mark })
    return `#{${render(marked, new Set())}}`
  }

  /** Whether the expression is more than a constant or a path without indexes. */
  isComplexExpression(): boolean {
    return this.#syntax.kind !== 'constant' && this.#syntax.kind !== 'variable'
  }

  /** Whether the expression is read-only. This is assumed unless it begins with a path. */
  isReadOnly(): boolean {
    return firstOperand(this.#syntax).kind !== 'variable'
  }

  isLiteralText(): boolean {
    return this.dependentObjects().length === 0
  }

  /** Returns the paths as they are written, each once. */
  dependentObjects(): string[] {
    const paths = new Set<string>()
    render(this.#syntax, new Set(), path => {
      paths.add(path)
      return path
    })
    return [...paths]
  }

  equals(other: ELExpression): boolean {
    return this.toString() === other.toString()
  }

  /** Whether the expression is a single path, so that a value can be written to it. */
  isPath(): boolean {
    return isPath(this.#syntax)
  }

  /** Returns the keys of the path, with every index evaluated, or undefined if the expression is not a path. */
  placeKeys(context: ExpressionContext): string[] | undefined {
    return placeKeys(this.#syntax, context)
  }
}

/** Returns the text of a term, in the form in which the model reports its changes. */
export function textOfTerm({ row, name }: Term): string {
  return row === undefined ? name : `${row}.${name}`
}

/** Whether a term contains a method call. */
export function isCall(term: string): boolean {
  return term.includes('(')
}

/** Splits a path that begins with the row variable of a list into the path of the row and the path within it. */
function findTerm(path: string): Term {
  const [variable, behind] = splitRoot(path)
  const row = findRow(variable)
  const place = row ? row.getAlias() : localModel.getPlace(variable)
  if (place !== undefined && behind) return { row: place, name: behind }
  return { row: undefined, name: place ?? path }
}

/** Replaces a row variable with the full path of its row. This also gives the row a short alias. */
function nameRow(path: string): string {
  const [variable, behind] = splitRoot(path)
  if (behind) findRow(variable)?.getAlias(true)
  return textOfTerm(findTerm(path))
}

function findRow(variable: string): RowNode | undefined {
  const value = localModel.getVariable(variable) as Partial<RowNode> | null | undefined
  return typeof value?.getAlias === 'function' ? (value as RowNode) : undefined
}

function splitRoot(path: string): [variable: string, behind: string] {
  const dot = path.indexOf('.')
  return dot < 0 ? [path, ''] : [path.slice(0, dot), path.slice(dot + 1)]
}

/** Whether "+" is the outermost operator. The result is then an empty text when all operands are null. */
function isSum(syntax: Syntax): boolean {
  return syntax.kind === 'binary' && syntax.operator === '+'
}

function markValues(syntax: Syntax, mark: Syntax): Syntax {
  const markPart = (part: Syntax) => markValues(part, mark)
  switch (syntax.kind) {
    case 'constant':
      return syntax
    case 'text':
      return { ...syntax, parts: syntax.parts.map(markPart) }
    case 'conditional': {
      const [then, otherwise] = [syntax.then, syntax.otherwise].map(markPart) as [Syntax, Syntax]
      return { ...syntax, then, otherwise }
    }
    case 'binary':
      if (isText(syntax)) return { ...syntax, left: markPart(syntax.left), right: markPart(syntax.right) }
  }
  return { kind: 'text', parts: [mark, syntax, mark] }
}

/** Whether an expression gives a text whatever the model has. Other sums may be those of numbers. */
function isText(syntax: Syntax): boolean {
  switch (syntax.kind) {
    case 'constant':
      return typeof syntax.value === 'string'
    case 'conditional':
      return isText(syntax.then) && isText(syntax.otherwise)
    case 'binary':
      return syntax.operator === '#' || (isSum(syntax) && (isText(syntax.left) || isText(syntax.right)))
    default:
      return syntax.kind === 'text'
  }
}

function firstOperand(syntax: Syntax): Syntax {
  switch (syntax.kind) {
    case 'constant':
    case 'variable':
      return syntax
    case 'property':
    case 'index':
      return firstOperand(syntax.base)
    case 'call':
      return firstOperand(syntax.callee)
    case 'unary':
      return firstOperand(syntax.operand)
    case 'binary':
      return firstOperand(syntax.left)
    case 'conditional':
      return firstOperand(syntax.condition)
    case 'text':
      return firstOperand(syntax.parts[0]!)
  }
}

function isPath(syntax: Syntax): boolean {
  return syntax.kind === 'property' || syntax.kind === 'index'
    ? isPath(syntax.base)
    : syntax.kind === 'variable'
}

function placeKeys(syntax: Syntax, context: ExpressionContext): string[] | undefined {
  switch (syntax.kind) {
    case 'variable':
      return syntax.names
    case 'property':
      return placeKeys(syntax.base, context)?.concat(syntax.names)
    case 'index':
      return placeKeys(syntax.base, context)?.concat(evaluateKey(syntax.index, context))
    default:
      return undefined
  }
}
