import { KroObj } from './obj.ts'

type Tree = Record<string, unknown>

/**
 * Copies and merges trees of options and data. Arrays and objects are copied, class instances with their prototype.
 * Functions and platform objects (dates, elements) are shared with the source.
 */
export const KroJSONUtils = {
  /** Returns null for anything but an array or an object. */
  clone<T>(value: T): T {
    return (isContainer(value) ? copy(value) : null) as T
  },

  /**
   * Returns a new tree with the members of both. Members of the first take precedence, even if they are null. Arrays
   * are not merged. Either argument may be missing.
   */
  merge<A, B>(first: A, second: B): A & B {
    const merged = KroJSONUtils.clone(second) ?? {}
    if (isContainer(first)) copyMembers(first as Tree, merged as Tree)
    return merged as A & B
  },
}
KroObj.createSubclass(KroJSONUtils, KroObj, 'KroJSONUtils')

function isObject(value: unknown): value is Tree {
  // Most values in a tree are not objects, and `typeof` is the fastest check.
  return typeof value === 'object' && Object.prototype.toString.call(value) === '[object Object]'
}

function isContainer(value: unknown): value is Tree | unknown[] {
  return Array.isArray(value) || isObject(value)
}

function copyOf(value: unknown): unknown {
  return isContainer(value) ? copy(value) : value
}

function copy(source: Tree | unknown[]): unknown {
  if (Array.isArray(source)) return source.map(copyOf)
  const target: Tree = Object.create(Object.getPrototypeOf(source))
  for (const key of keysOf(source)) target[key] = copyOf(source[key])
  return target
}

function copyMembers(source: Tree, target: Tree): void {
  for (const key of keysOf(source)) {
    const value = source[key]
    const present = Object.hasOwn(target, key) ? target[key] : undefined
    if (isObject(value) && isObject(present)) copyMembers(value, present)
    else target[key] = copyOf(value)
  }
}

/** Leaves out `__proto__`, an ordinary key in parsed data: assigning it would replace the prototype of the target. */
function keysOf(source: Tree): string[] {
  return Object.keys(source).filter(key => key !== '__proto__')
}
