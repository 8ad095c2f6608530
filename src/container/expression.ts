import { findProperty, getMember, setMember } from './members.ts'

/** Holds the variables of expressions. */
export interface Roots {
  get(name: string): unknown
  set(name: string, value: unknown): void
}

/** A parsed expression. The Java layer has a parser of its own, which also reads method calls. */
export interface Expression {
  evaluate(roots: Roots): unknown
  assign(roots: Roots, value: unknown): void
  invoke(roots: Roots, args: unknown[]): unknown
  /** Whether the expression is a plain path, which can be read repeatedly without side effects. */
  isPath: boolean
  /** Whether writing to it calls a setter of a bean, which may reject the value. */
  hasSetter(roots: Roots): boolean
}

export function parse(text: string): Expression {
  const node = new Parser(text).parse()
  return {
    // A sum of nothing but nulls is an empty text.
    evaluate: roots =>
      evaluate(node, roots) ?? (node.kind === 'operator' && node.operation === sum ? '' : null),
    assign(roots, value) {
      if (node.kind === 'variable') roots.set(node.name, value)
      else if (node.kind === 'member') setMember(evaluate(node.base, roots), keyOf(node, roots), value)
      else throw new Error(`${text} cannot be written.`)
    },
    invoke(roots, args) {
      if (node.kind === 'call') return evaluate(node, roots)
      if (node.kind === 'member') return call(node, roots, args)
      throw new Error(`${text} names no method.`)
    },
    isPath: isPath(node),
    hasSetter: roots =>
      node.kind === 'member' && !!findProperty(evaluate(node.base, roots), keyOf(node, roots))?.set,
  }
}

type Operand = () => unknown
type Operation = (...operands: Operand[]) => unknown

type Node = Constant | Variable | Member | Call | Operator
type Constant = { kind: 'constant'; value: unknown }
type Variable = { kind: 'variable'; name: string }
type Member = { kind: 'member'; base: Node; key: Node }
type Call = { kind: 'call'; method: Member; args: Node[] }
type Operator = { kind: 'operator'; operation: Operation; operands: Node[] }

function evaluate(node: Node, roots: Roots): unknown {
  switch (node.kind) {
    case 'constant':
      return node.value
    case 'variable':
      return roots.get(node.name)
    case 'member':
      return getMember(evaluate(node.base, roots), keyOf(node, roots))
    case 'call':
      return call(
        node.method,
        roots,
        node.args.map(arg => evaluate(arg, roots)),
      )
    case 'operator':
      return node.operation(...node.operands.map(operand => () => evaluate(operand, roots)))
  }
}

function keyOf(node: Member, roots: Roots): string {
  return toText(evaluate(node.key, roots))
}

function isPath(node: Node): boolean {
  if (node.kind === 'member') return isPath(node.base) && (node.key.kind === 'constant' || isPath(node.key))
  return node.kind === 'variable'
}

function call(method: Member, roots: Roots, args: unknown[]): unknown {
  const bean = evaluate(method.base, roots)
  const name = keyOf(method, roots)
  const found = getMember(bean, name)
  if (typeof found !== 'function') throw new Error(`There is no method "${name}".`)
  return found.apply(bean, args)
}

/** The binary operators, with their precedence and their operation. */
const BINARY = new Map<string, [level: number, operation: Operation]>()
const sum: Operation = (a, b) => add(a!(), b!())
const define = (level: number, names: string, operation: Operation) => {
  for (const name of names.split(' ')) BINARY.set(name, [level, operation])
}
define(1, '|| or', (a, b) => readBoolean(a()) || readBoolean(b()))
define(2, '&& and', (a, b) => readBoolean(a()) && readBoolean(b()))
define(3, '== eq', (a, b) => equal(a(), b()))
define(3, '!= ne', (a, b) => !equal(a(), b()))
define(4, '< lt', (a, b) => compare(a(), b(), (x, y) => x < y))
define(4, '> gt', (a, b) => compare(a(), b(), (x, y) => x > y))
define(4, '<= le', (a, b) => compare(a(), b(), (x, y) => x <= y))
define(4, '>= ge', (a, b) => compare(a(), b(), (x, y) => x >= y))
define(5, '+', sum)
define(5, '-', (a, b) => toNumber(a()) - toNumber(b()))
define(5, '#', (a, b) => toText(a()) + toText(b()))
define(6, '*', (a, b) => toNumber(a()) * toNumber(b()))
define(6, '/ div', (a, b) => toNumber(a()) / toNumber(b()))
define(6, '% mod', (a, b) => toNumber(a()) % toNumber(b()))

const PREFIX = new Map<string, Operation>([
  ['-', a => -toNumber(a())],
  ['+', a => a()],
  ['!', a => !truth(a())],
  ['not', a => !truth(a())],
  ['empty', a => isEmpty(a())],
])

const CONSTANTS = new Map<string, unknown>([
  ['true', true],
  ['false', false],
  ['null', null],
])

const readBoolean = (value: unknown) => {
  const text = Array.isArray(value) ? toText(value) : value
  return text === 'true' ? true : text === 'false' ? false : value
}
const truth = (value: unknown) => Boolean(readBoolean(value))

/** Whether a value is null, an empty text or an empty list. */
function isEmpty(value: unknown): boolean {
  return Array.isArray(value) ? value.length === 0 : (value ?? '') === ''
}

const isNull = (value: unknown) => value === null || value === undefined
const isDate = (value: unknown): value is Date => value instanceof Date

function equal(a: unknown, b: unknown): boolean {
  if (isNull(a) || isNull(b)) return (a ?? '') === (b ?? '')
  if (isDate(a) || isDate(b)) return toTime(a) === toTime(b)
  // biome-ignore lint/suspicious/noDoubleEquals: 1 equals '1' in this language
  return readBoolean(a) == readBoolean(b)
}

function compare(a: unknown, b: unknown, holds: (a: any, b: any) => boolean): boolean {
  if (isDate(a) || isDate(b)) return holds(toTime(a), toTime(b))
  const [x, y] = [simplify(a), simplify(b)]
  return typeof x === 'string' && typeof y === 'string' ? holds(x, y) : holds(Number(x), Number(y))
}

function add(a: unknown, b: unknown): unknown {
  if (isNull(a) && isNull(b)) return null
  const [x, y] = [simplify(a), simplify(b)]
  return typeof x === 'string' || typeof y === 'string' ? toText(x) + toText(y) : Number(x) + Number(y)
}

/** Converts lists and objects to text, as comparisons and sums use them. */
function simplify(value: unknown): unknown {
  return typeof value === 'object' && value !== null ? toText(value) : (value ?? null)
}

function toNumber(value: unknown): number {
  return Number(isDate(value) ? value : simplify(value))
}

/** Converts an operand of a comparison with a date. In a text, a day without a time starts at local midnight. */
function toTime(value: unknown): number {
  if (isDate(value) || typeof value === 'number') return Number(value)
  const [text, day] = /^(\d{4}-\d\d-\d\d)(?:T.*)?$/.exec(String(value)) ?? []
  return text ? Date.parse(text === day ? `${day}T00:00` : text) : Number.NaN
}

/** Converts a value to text as pages show it. Of a date only the day is shown, in the language of the page. */
function toText(value: unknown): string {
  if (Array.isArray(value)) return value.map(toText).join(',')
  if (!isDate(value)) return isNull(value) ? '' : String(value)
  const language = globalThis.document?.documentElement.lang || globalThis.navigator?.language
  return value.toLocaleDateString(language, { dateStyle: 'short', calendar: 'gregory' })
}

const TOKEN =
  /(?:\s|\/\*[\s\S]*?\*\/)*(?:(?<number>\d+\.?\d*(?:e[+-]?\d+)?|\.\d+)|(?<string>'(?:[^'\\]|\\[\s\S])*'|"(?:[^"\\]|\\[\s\S])*")|(?<word>[\p{L}_][\p{L}\p{N}_]*)|(?<symbol>&&|\|\||[<>=!]=|[\s\S]))/iuy

class Parser {
  readonly #text: string
  #position = 0
  #token = ''
  #kind: string | undefined

  constructor(text: string) {
    this.#text = text
  }

  /** Parses literal text that contains any number of expressions. A single expression keeps the type of its value. */
  parse(): Node {
    const parts: Node[] = []
    while (this.#position < this.#text.length) {
      const open = this.#text.slice(this.#position).search(/[#$]\{/)
      const end = open < 0 ? this.#text.length : this.#position + open
      if (end > this.#position) parts.push(constant(this.#text.slice(this.#position, end)))
      this.#position = end + 2
      if (open < 0) break
      this.#next()
      parts.push(this.#token === '}' ? constant('') : this.#conditional())
      if (this.#token !== '}') this.#fail()
    }
    if (parts.length === 1) return parts[0]!
    const join: Operation = (...texts) => texts.map(text => toText(text())).join('')
    return { kind: 'operator', operation: join, operands: parts }
  }

  #next(): void {
    TOKEN.lastIndex = this.#position
    const found = TOKEN.exec(this.#text)
    const [kind, token] = Object.entries(found?.groups ?? {}).find(([, text]) => text !== undefined) ?? []
    this.#kind = kind
    this.#token = token ?? ''
    this.#position = found ? TOKEN.lastIndex : this.#text.length
  }

  #fail(): never {
    throw new Error(
      `${this.#text} cannot be read: unexpected "${this.#token}" before column ${this.#position}.`,
    )
  }

  #take(token: string): boolean {
    if (this.#token !== token) return false
    this.#next()
    return true
  }

  #expect(token: string): void {
    if (!this.#take(token)) this.#fail()
  }

  #conditional(): Node {
    const condition = this.#binary(1)
    if (!this.#take('?')) return condition
    const yes = this.#conditional()
    this.#expect(':')
    const no = this.#conditional()
    return {
      kind: 'operator',
      operation: (a, b, c) => (truth(a!()) ? b!() : c!()),
      operands: [condition, yes, no],
    }
  }

  #binary(level: number): Node {
    let left = this.#prefix()
    for (;;) {
      const [binds, operation] = BINARY.get(this.#token) ?? [0]
      if (!operation || binds < level) return left
      this.#next()
      left = { kind: 'operator', operation, operands: [left, this.#binary(binds + 1)] }
    }
  }

  #prefix(): Node {
    const operation = PREFIX.get(this.#token)
    if (!operation) return this.#path()
    this.#next()
    return { kind: 'operator', operation, operands: [this.#prefix()] }
  }

  #path(): Node {
    let node = this.#primary()
    for (;;) {
      if (this.#take('.')) {
        if (this.#kind !== 'word') this.#fail()
        node = { kind: 'member', base: node, key: constant(this.#token) }
        this.#next()
      } else if (this.#take('[')) {
        node = { kind: 'member', base: node, key: this.#conditional() }
        this.#expect(']')
      } else if (node.kind === 'member' && this.#take('(')) {
        node = { kind: 'call', method: node, args: this.#list(')') }
      } else return node
    }
  }

  #list(end: string): Node[] {
    const items: Node[] = []
    while (!this.#take(end)) {
      if (items.length) this.#expect(',')
      items.push(this.#conditional())
    }
    return items
  }

  #primary(): Node {
    const [kind, token] = [this.#kind, this.#token]
    if (this.#take('(')) {
      const inner = this.#conditional()
      this.#expect(')')
      return inner
    }
    if (kind === 'symbol' || kind === undefined) this.#fail()
    this.#next()
    if (kind === 'number') return constant(Number(token))
    if (kind === 'string') return constant(readEscapes(token.slice(1, -1)))
    const word = token.toLowerCase()
    return CONSTANTS.has(word) ? constant(CONSTANTS.get(word)) : { kind: 'variable', name: token }
  }
}

const constant = (value: unknown): Node => ({ kind: 'constant', value })

const ESCAPES: Record<string, string> = { b: '\b', f: '\f', n: '\n', r: '\r', t: '\t' }

function readEscapes(body: string): string {
  return body.replace(/\\(?:u([\da-f]{4})|([\s\S]))/gi, (_, code?: string, char?: string) =>
    code ? String.fromCharCode(Number.parseInt(code, 16)) : (ESCAPES[char!] ?? char!),
  )
}
