import type { ExpressionContext } from './context.ts'
import { ELExpression } from './expression.ts'
import { binaryOperators, unaryOperators } from './operators.ts'
import { unescapeText } from './quoting.ts'
import type { Constant, Syntax } from './syntax.ts'
import { incompleteExpression, MISSING, message, syntaxError } from './syntax-error.ts'

/** Pages have a few hundred texts, but changing rows keep bringing new ones, which must not pile up. */
const MAX_KEPT = 20_000
const kept = new Map<string, ELExpression>()

/** Parses literal text with embedded "#{...}" and "${...}"; throws an `ELException` that names the column. */
export function parse(text: string): ELExpression {
  let expression = kept.get(text)
  if (!expression) {
    expression = new ELExpression(new Parser(text).parse())
    if (kept.size >= MAX_KEPT) kept.clear()
    kept.set(text, expression)
  }
  return expression
}

/** Parses and evaluates a text. Throws a `PropertyNotFoundException` if a value is missing from the cache. */
export function evaluate(context: ExpressionContext, text: string): unknown {
  return parse(text).evaluate(context)
}

/** Returns what the value of an expression depends on, in the form used by the data-change listeners. */
export function getTerms(text: string): string[] {
  return parse(text).dependencies()
}

/** Returns the expression in a form that means the same everywhere: rows are named by their full paths. */
export function getContextFreeExpression(text: string): string {
  return parse(text).toContextFreeExpression()
}

const NESTED = /[#$]\{[^}]*[#$]\{/
/** An opening mark at the very end is literal text. */
const OPENING = /[#$]\{(?=.)/gs
const BLANK = /(?:[ \t\n\r]|\/\*.*?(?:\*\/|$))*/sy
const NAME = /[\p{L}_][\p{L}\d_.]*/uy
const NUMBER = /[\d.](?:[eE][+-]|[\deE.])*/y
const STRING = /'(?:[^'\\]|\\.)*'|"(?:[^"\\]|\\.)*"/sy
const SYMBOL = /&&|\|\||[<>=!]=|[-+*/%#<>!?:,()[\]}]/y

const CONSTANTS = new Map<string, Constant>([
  ['true', true],
  ['false', false],
  ['null', null],
])

interface Token {
  kind: 'constant' | 'number' | 'string' | 'variable' | 'binary' | 'unary' | 'mark' | 'end'
  text: string
  value?: Constant
}

const UNEXPECTED: Partial<Record<Token['kind'], string>> = {
  constant: 'MSG_EL_PARSER_UNEXPECTED_CONSTANT_FOUND',
  number: 'MSG_EL_PARSER_UNEXPECTED_NUMBER_CONSTANT_FOUND',
  string: 'MSG_EL_PARSER_UNEXPECTED_STRING_FOUND',
  variable: 'MSG_EL_PARSER_UNEXPECTED_VARIABLE_FOUND',
  binary: 'MSG_EL_PARSER_UNEXPECTED_OPERATOR_FOUND',
  unary: 'MSG_EL_PARSER_UNEXPECTED_UNIARY_OP_FOUND',
}

class Parser {
  readonly #text: string
  /** The current token, and where it begins and ends. */
  #token: Token = { kind: 'end', text: '' }
  #start = 0
  #end = 0
  /** The text of the previous token. */
  #previous = ''
  #isIncomplete = false

  constructor(text: string) {
    this.#text = text
  }

  parse(): Syntax {
    if (NESTED.test(this.#text)) this.#fail(0, message('MSG_EL_PARSER_NESTED_EL_NOT_SUPPORTED'))
    const parts: Syntax[] = []
    const addLiteral = (value: string) => {
      if (value) parts.push({ kind: 'constant', value })
    }
    OPENING.lastIndex = 0
    for (let opening = OPENING.exec(this.#text); opening; opening = OPENING.exec(this.#text)) {
      addLiteral(this.#text.slice(this.#end, opening.index))
      this.#end = OPENING.lastIndex
      parts.push(this.#embedded())
      OPENING.lastIndex = this.#end
    }
    addLiteral(this.#text.slice(this.#end))
    return parts.length > 1 ? { kind: 'text', parts } : (parts[0] ?? { kind: 'constant', value: '' })
  }

  /** Parses an embedded expression from after the "#{" up to and including the "}". */
  #embedded(): Syntax {
    this.#advance()
    if (this.#at('}')) return { kind: 'constant', value: '' }
    const expression = this.#expression()
    this.#expect('}')
    if (this.#isIncomplete) this.#fail(this.#text.length, incompleteExpression(expression))
    return expression
  }

  /** Chained conditionals group to the right. */
  #expression(): Syntax {
    const condition = this.#operation(Number.POSITIVE_INFINITY)
    if (!this.#at('?')) return condition
    this.#advance()
    const then = this.#expression()
    if (this.#isClosing()) {
      this.#isIncomplete = true
      return { kind: 'conditional', condition, then, otherwise: MISSING }
    }
    this.#expect(':')
    this.#advance()
    return { kind: 'conditional', condition, then, otherwise: this.#expression() }
  }

  /** Parses operands joined by operators up to a priority. Operators of the same priority group to the left. */
  #operation(loosest: number): Syntax {
    let left = this.#signed()
    while (this.#token.kind === 'binary') {
      const operator = this.#token.text
      const { priority, apply } = binaryOperators.get(operator)!
      if (priority > loosest) break
      this.#advance()
      left = { kind: 'binary', operator, apply, left, right: this.#operation(priority - 1) }
    }
    return left
  }

  #signed(): Syntax {
    const { kind, text: operator } = this.#token
    if (kind !== 'unary' && operator !== '-' && operator !== '+') return this.#operand()
    this.#advance()
    const operand = this.#signed()
    if (operator === '+') return operand
    return { kind: 'unary', operator, apply: unaryOperators.get(operator)!, operand }
  }

  #operand(): Syntax {
    const { kind, text, value } = this.#token
    if (kind === 'variable') {
      this.#advance()
      return this.#path({ kind, path: text, names: namesOf(text) })
    }
    if (value !== undefined) {
      this.#advance()
      return { kind: 'constant', value }
    }
    if (text === '(') {
      this.#advance()
      return this.#path(this.#close(')', this.#expression()))
    }
    // An empty group or an operator at the end is reported later, with a list of the tokens that were found.
    const isEmptyGroup = /[([]/.test(this.#previous) && /[)\]]/.test(text)
    const isLeftOpen = text === '}' && !/[([?:]/.test(this.#previous)
    if (!isEmptyGroup && !isLeftOpen) this.#failUnexpected()
    this.#isIncomplete = true
    return MISSING
  }

  /** Parses the indexes and calls after a name or a group, and the properties after those. */
  #path(start: Syntax): Syntax {
    let path = start
    for (;;) {
      if (this.#at('[')) {
        this.#advance()
        path = this.#close(']', { kind: 'index', base: path, index: this.#expression() })
      } else if (this.#at('(')) {
        this.#advance()
        path = this.#close(')', { kind: 'call', callee: path, args: this.#args() })
      } else return path
    }
  }

  #args(): Syntax[] {
    if (this.#at(')')) return []
    const args = [this.#expression()]
    while (this.#at(',')) {
      this.#advance()
      args.push(this.#expression())
    }
    return args
  }

  /** Consumes a closing bracket and the names after a following ".". There, words such as "mod" are names, too. */
  #close(bracket: string, value: Syntax): Syntax {
    this.#expect(bracket)
    let path = ''
    if (this.#text[this.#end] === '.') {
      path = this.#match(NAME, ++this.#end)
      if (!path) this.#fail(this.#end, message('MSG_EL_PARSER_UNKNOWN_CHAR_FOUND', '.'))
      this.#end += path.length
    }
    this.#advance()
    return path ? { kind: 'property', base: value, path, names: namesOf(path) } : value
  }

  #advance(): void {
    this.#previous = this.#token.text
    this.#start = this.#end + this.#match(BLANK, this.#end).length
    this.#token = this.#read()
    this.#end = this.#start + this.#token.text.length
  }

  #read(): Token {
    const at = this.#start
    const name = this.#match(NAME, at)
    if (name) return readWord(name)
    const number = this.#match(NUMBER, at)
    if (number) return { kind: 'number', text: number, value: Number.parseFloat(number) }
    const string = this.#match(STRING, at)
    if (string) return { kind: 'string', text: string, value: this.#unquote(string) }
    const symbol = this.#match(SYMBOL, at)
    if (symbol) {
      const kind = binaryOperators.has(symbol) ? 'binary' : unaryOperators.has(symbol) ? 'unary' : 'mark'
      return { kind, text: symbol }
    }
    if (at === this.#text.length) return { kind: 'end', text: '' }
    const character = this.#text[at]!
    const isOpenString = character === "'" || character === '"'
    return isOpenString ? this.#failUnknown(this.#text.length, '') : this.#failUnknown(at, character)
  }

  #match(pattern: RegExp, at: number): string {
    pattern.lastIndex = at
    return pattern.exec(this.#text)?.[0] ?? ''
  }

  #unquote(string: string): string {
    return unescapeText(string.slice(1, -1), (sequence, offset) =>
      this.#fail(this.#start + 1 + offset, `Illegal escape sequence: '${sequence}'`),
    )
  }

  #expect(mark: string): void {
    if (this.#at(mark)) return
    if (this.#isClosing()) this.#fail(this.#text.length, message('MSG_EL_PARSER_MISMATCH'))
    this.#failUnexpected()
  }

  #at(text: string): boolean {
    return this.#token.text === text
  }

  #isClosing(): boolean {
    return /^[)\]}]$/.test(this.#token.text)
  }

  #failUnexpected(): never {
    const { kind, text } = this.#token
    if (kind === 'end') this.#fail(this.#text.length, message('MSG_EL_PARSER_MISSING_ENDING'))
    if (text === '?') this.#fail(this.#end, message('MSG_EL_PARSER_UNEXPECTED_TERNARY_OP_FOUND'))
    if (kind === 'mark') this.#failUnknown(this.#end, text)
    this.#fail(this.#end, message(UNEXPECTED[kind]!))
  }

  #failUnknown(column: number, character: string): never {
    this.#fail(column, message('MSG_EL_PARSER_UNKNOWN_CHAR_FOUND', character))
  }

  #fail(column: number, problem: string | null): never {
    throw syntaxError(problem, column, this.#text)
  }
}

/** Reads a word as an operator, a constant or a name. Names may begin like these, such as "order" and "nullValue". */
function readWord(name: string): Token {
  const word = name.split('.', 1)[0]!
  if (binaryOperators.has(word)) return { kind: 'binary', text: word }
  if (unaryOperators.has(word)) return { kind: 'unary', text: word }
  const value = CONSTANTS.get(word.toLowerCase())
  return value === undefined ? { kind: 'variable', text: name } : { kind: 'constant', text: word, value }
}

function namesOf(path: string): string[] {
  return path.split('.').filter(Boolean)
}
