import { textOf } from '../core/debug-text.ts'
import { ELException, PropertyNotFoundException } from '../core/exceptions.ts'
import type { ExpressionContext } from './context.ts'
import { isFragment } from './fragments.ts'
import { isNullMarker, memberOf } from './members.ts'
import { coerce } from './operators.ts'
import type { Syntax } from './syntax.ts'
import { toText } from './text.ts'

/**
 * Evaluates an expression with what the context knows. Every operand is evaluated, even if the result does not depend
 * on it, so a value that is missing from the cache always causes a `PropertyNotFoundException`.
 */
export function evaluateSyntax(syntax: Syntax, context: ExpressionContext): unknown {
  try {
    const value = evaluatePart(syntax, context)
    if (isFragment(value)) throw new PropertyNotFoundException('path' in syntax ? syntax.path : '')
    return value
  } catch (error) {
    if (context.isAnswered && error instanceof PropertyNotFoundException) return null
    throw error
  }
}

/** Evaluates a part of an expression. The result may be a fragment, because it may only lead on to another value. */
function evaluatePart(syntax: Syntax, context: ExpressionContext): unknown {
  switch (syntax.kind) {
    case 'constant':
      return syntax.value
    case 'variable':
      return resolvePath(syntax.names, context, syntax.path)
    case 'property': {
      let value = evaluatePart(syntax.base, context)
      for (const name of syntax.names) {
        // Records are received without the collections in them.
        if (value === null && name === 'collectionModel') throw new PropertyNotFoundException(name)
        if (isNull(value)) return null
        value = readMember(value, name, context)
      }
      return value
    }
    case 'index': {
      const base = evaluatePart(syntax.base, context)
      const key = evaluateKey(syntax.index, context)
      if (isNullMarker(base)) return null
      if (isNull(base)) throw new PropertyNotFoundException(key)
      return readMember(base, key, context)
    }
    case 'call': {
      const callee = evaluateSyntax(syntax.callee, context)
      const args = syntax.args.map(argument => evaluateSyntax(argument, context))
      if (typeof callee !== 'function') throw new ELException(`${textOf(callee)} is not a function`)
      return callee.call(undefined, ...args, context)
    }
    case 'unary':
      return syntax.apply(operand(syntax.operand, context))
    case 'binary':
      return syntax.apply(operand(syntax.left, context), operand(syntax.right, context))
    case 'conditional': {
      const condition = operand(syntax.condition, context)
      const then = operand(syntax.then, context)
      const otherwise = operand(syntax.otherwise, context)
      return coerce(condition) ? then : otherwise
    }
    case 'text':
      return syntax.parts.map(part => toText(evaluateSyntax(part, context))).join('')
  }
}

/** Evaluates the text between "[" and "]" to the name of a member. */
export function evaluateKey(index: Syntax, context: ExpressionContext): string {
  return toText(evaluateSyntax(index, context))
}

/** Evaluates an operand. Operators do not distinguish between null, undefined and null markers. */
function operand(syntax: Syntax, context: ExpressionContext): unknown {
  const value = evaluateSyntax(syntax, context)
  return isNull(value) ? null : value
}

function isNull(value: unknown): boolean {
  return value === null || value === undefined || isNullMarker(value)
}

/**
 * Returns a member of a computed value. Records with a type, such as rows, may have a resolver of their own. It is used
 * here as in a path, so that `row['name']` is the same as `row.name`.
 */
function readMember(base: unknown, key: string, context: ExpressionContext): unknown {
  const isTyped = memberOf(base, '.type') !== undefined
  return isTyped ? context.getELResolver().getValue(context, base, key) : knownMember(base, key)
}

/** Returns a member of a list or record. A missing member is null, except in a fragment, where it must be requested. */
function knownMember(base: unknown, key: string): unknown {
  const value = memberOf(base, key)
  if (value === undefined && isFragment(base)) throw new PropertyNotFoundException(key)
  return value ?? null
}

/**
 * Follows a path from a root variable through the context's resolvers. If a step fails, the exception names that step,
 * or the whole path if it was the last one.
 */
export function resolvePath(names: readonly string[], context: ExpressionContext, path: string): unknown {
  const resolver = context.getELResolver()
  const last = names.length - 1
  let value: unknown = null
  let step = 0
  try {
    for (; step <= last; step++) {
      if (step > 0 && value === null) break
      value = resolver.getValue(context, value, names[step])
    }
    if (step > last) return value
  } catch {
    // The `inputValue` of a plain value is the value itself.
    if (step > 0 && step === last && names[last] === 'inputValue' && typeof value !== 'object') return value
  }
  throw new PropertyNotFoundException(step === last ? path : names[step])
}
