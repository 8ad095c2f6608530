import { KroObj } from './obj.ts'

type Tree = Record<string, unknown>

/**
 * Copies and merges trees of options and data. Lists and objects are copied, an instance with its prototype;
 * functions and what the platform makes (dates, elements) are shared.
 */
export const KroJSONUtils = {
  /** Null for anything but a list or an object. */
  clone<T>(value: T): T {
    return (isContainer(value) ? copy(value) : null) as T
  },

  /**
   * A new tree with the members of both; those of the first win, also with a null. A list is taken whole. One
   * of the two may be missing.
   */
  merge<A, B>(first: A, second: B): A & B {
    const merged = KroJSONUtils.clone(second) ?? {}
    if (isContainer(first)) copyMembers(first as Tree, merged as Tree)
    return merged as A & B
  },
}
KroObj.createSubclass(KroJSONUtils, KroObj, 'KroJSONUtils')

function isObject(value: unknown): value is Tree {
  // Most values of a tree are no objects, which is the quickest to tell.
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

/** Data may hold this key as any other; to set it would change what the target is. */
function keysOf(source: Tree): string[] {
  return Object.keys(source).filter(key => key !== '__proto__')
}
