import type { ExpressionContext } from './context.ts'
import { evaluateKey, evaluateSyntax } from './evaluation.ts'
import { localModel, type RowNode } from './local-model.ts'
import { render } from './rendering.ts'
import type { Syntax } from './syntax.ts'

/** What the value of an expression depends on: a path or a call. */
export interface Term {
  /** The path of the row that has it; absent for what is in no row. */
  row: string | undefined
  /** Behind the path of the row. */
  name: string
}

/** A parsed expression text. It never changes, so that everybody who parses the same text can share it. */
export class ELExpression {
  readonly #syntax: Syntax

  constructor(syntax: Syntax) {
    this.#syntax = syntax
  }

  evaluate(context: ExpressionContext): unknown {
    const value = evaluateSyntax(this.#syntax, context)
    return value === null && isSum(this.#syntax) ? '' : value
  }

  /** The expression without its delimiters. */
  toString(): string {
    return this.getStringRepresentation(false)
  }

  /** The expression between "#{" and "}", with rows named by their full paths. */
  toContextFreeExpression(): string {
    return `#{${localModel.uncompressReference(this.getStringRepresentation(true))}}`
  }

  /** The expression without its delimiters; context-free, rows are named by their full paths. */
  getStringRepresentation(isContextFree: boolean): string {
    return render(this.#syntax, new Set(), isContextFree ? nameRow : undefined)
  }

  /** {@link toString} by the name that scripts of pages know. */
  getExpressionString(): string {
    return this.toString()
  }

  /** The paths and calls that the value depends on, sorted. Rows are named by their full paths. */
  dependencies(): string[] {
    const terms = new Set<string>()
    render(this.#syntax, terms, nameRow)
    return [...terms].sort()
  }

  /** The same for lists, which ask in each of thousands of rows: what belongs to a row shares the path of it. */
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

  /** The texts between the embedded expressions; nothing for a single expression. */
  getLiterals(): string[] | undefined {
    if (this.#syntax.kind !== 'text') return undefined
    return this.#syntax.parts.flatMap(part => (part.kind === 'constant' ? String(part.value) : []))
  }

  /** True for more than one value or path. */
  isComplexExpression(): boolean {
    return this.#syntax.kind !== 'constant' && this.#syntax.kind !== 'variable'
  }

  /** True unless the expression begins with a path. */
  isReadOnly(): boolean {
    return firstOperand(this.#syntax).kind !== 'variable'
  }

  isLiteralText(): boolean {
    return this.dependentObjects().length === 0
  }

  /** The paths as they are written, each once. */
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

  /** Whether it names one place, which can be written. */
  isPath(): boolean {
    return isPath(this.#syntax)
  }

  /** The names that lead to the value's place, with every index evaluated; nothing when it has no place. */
  placeKeys(context: ExpressionContext): string[] | undefined {
    return placeKeys(this.#syntax, context)
  }
}

/** As the model reports its changes. */
export function textOfTerm({ row, name }: Term): string {
  return row === undefined ? name : `${row}.${name}`
}

/** Whether the text of a term calls a method. */
export function isCall(term: string): boolean {
  return term.includes('(')
}

/** Tells the row apart in a path that begins with the variable which a list binds to each of its rows in turn. */
function findTerm(path: string): Term {
  const [variable, behind] = splitRoot(path)
  const row = findRow(variable)
  const place = row ? row.getAlias() : localModel.getPlace(variable)
  if (place !== undefined && behind) return { row: place, name: behind }
  return { row: undefined, name: place ?? path }
}

/** Puts a row's full path in place of its variable. The row has a short alias from then on. */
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

/** Whether "+" has the last word: it makes an empty text of nulls alone. */
function isSum(syntax: Syntax): boolean {
  return syntax.kind === 'binary' && syntax.operator === '+'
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
