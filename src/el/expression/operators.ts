import { isDate, readDate } from '../core/dates.ts'
import { toText } from './text.ts'

/** An operator with two operands, which are never undefined or null markers. Lower priorities bind more tightly. */
export interface BinaryOperator {
  priority: number
  apply(left: unknown, right: unknown): unknown
}

const divide: BinaryOperator = { priority: 4, apply: (l, r) => toNumber(l) / toNumber(r) }
const modulo: BinaryOperator = { priority: 4, apply: (l, r) => toNumber(l) % toNumber(r) }
const lessThanOrEqual: BinaryOperator = { priority: 6, apply: (l, r) => compare(l, r, (a, b) => a <= b) }
const lessThan: BinaryOperator = { priority: 6, apply: (l, r) => compare(l, r, (a, b) => a < b) }
const greaterThanOrEqual: BinaryOperator = { priority: 6, apply: (l, r) => compare(l, r, (a, b) => a >= b) }
const greaterThan: BinaryOperator = { priority: 6, apply: (l, r) => compare(l, r, (a, b) => a > b) }
const equal: BinaryOperator = { priority: 7, apply: equals }
const notEqual: BinaryOperator = { priority: 7, apply: (l, r) => !equals(l, r) }
const and: BinaryOperator = { priority: 8, apply: (l, r) => coerce(l) && coerce(r) }
const or: BinaryOperator = { priority: 9, apply: (l, r) => coerce(l) || coerce(r) }

export const binaryOperators = new Map<string, BinaryOperator>([
  ['*', { priority: 4, apply: (l, r) => toNumber(l) * toNumber(r) }],
  ['/', divide],
  ['div', divide],
  ['%', modulo],
  ['mod', modulo],
  ['+', { priority: 5, apply: add }],
  ['-', { priority: 5, apply: (l, r) => toNumber(l) - toNumber(r) }],
  ['#', { priority: 5, apply: (l, r) => toText(l) + toText(r) }],
  ['<=', lessThanOrEqual],
  ['le', lessThanOrEqual],
  ['<', lessThan],
  ['lt', lessThan],
  ['>=', greaterThanOrEqual],
  ['ge', greaterThanOrEqual],
  ['>', greaterThan],
  ['gt', greaterThan],
  ['==', equal],
  ['eq', equal],
  ['!=', notEqual],
  ['ne', notEqual],
  ['&&', and],
  ['and', and],
  ['||', or],
  ['or', or],
])

const not = (value: unknown) => !coerce(value)

export const unaryOperators = new Map<string, (value: unknown) => unknown>([
  ['-', value => -toNumber(value)],
  ['!', not],
  ['not', not],
  ['empty', value => value === null || value === '' || (Array.isArray(value) && value.length === 0)],
])

/** Converts the texts "true" and "false" to booleans. Other values are returned as they are. */
export function coerce(value: unknown): unknown {
  const text = Array.isArray(value) ? toText(value) : value
  return text === 'true' ? true : text === 'false' ? false : value
}

/** Adds numbers or joins texts, ignoring null. Two nulls give null, so that a following number stays a number. */
function add(left: unknown, right: unknown): unknown {
  if (left === null && right === null) return null
  const l = primitive(left)
  const r = primitive(right)
  return typeof l === 'string' || typeof r === 'string' ? toText(l) + toText(r) : Number(l) + Number(r)
}

/** Compares two texts by their characters, and anything else as numbers. */
function compare(left: unknown, right: unknown, holds: (a: any, b: any) => boolean): boolean {
  if (isDate(left) || isDate(right)) return holds(toTime(left), toTime(right))
  const l = primitive(left)
  const r = primitive(right)
  return typeof l === 'string' && typeof r === 'string' ? holds(l, r) : holds(Number(l), Number(r))
}

/** Compares loosely: "1" equals 1, and null equals "". Lists and records equal only themselves and their text. */
function equals(left: unknown, right: unknown): boolean {
  const l = coerce(left)
  const r = coerce(right)
  if (l === null || r === null) return (l ?? '') === (r ?? '')
  if (isDate(l) || isDate(r)) return toTime(l) === toTime(r)
  if (isObject(l) && isObject(r)) return l === r
  // biome-ignore lint/suspicious/noDoubleEquals: expressions use the loose equality of JavaScript
  return primitive(l) == primitive(r)
}

/** Converts an operand of a comparison with a date. What is not a date gives NaN, which is neither before nor after. */
function toTime(value: unknown): number {
  if (typeof value === 'number') return value
  return readDate(isDate(value) ? value : toText(value))?.getTime() ?? Number.NaN
}

function toNumber(value: unknown): number {
  return isDate(value) ? toTime(value) : Number(primitive(value))
}

function primitive(value: unknown): unknown {
  return isObject(value) ? toText(value) : value
}

function isObject(value: unknown): value is object {
  return (typeof value === 'object' && value !== null) || typeof value === 'function'
}
