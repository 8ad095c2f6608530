import { KroObj } from './obj.ts'

export const KroArrayUtils = {
  /** What `toFloat` does with the factor. */
  NONE: 0,
  ADD: 1,
  SUB: 2,
  DIV: 3,
  MULT: 4,
  MOD: 5,

  argsToArray<T>(args: ArrayLike<T> | undefined): T[] | undefined {
    return args && Array.from(args)
  },

  isArray(value: unknown): value is unknown[] {
    return Array.isArray(value)
  },

  /** Converts the entries to numbers, in place: '12px' becomes 12. A factor of 0 is ignored. */
  toFloat<T>(list: T, factor?: number | string, operation?: number): T {
    if (!Array.isArray(list)) return list
    const by = factor ? Number.parseFloat(String(factor)) : Number.NaN
    const scale = (!Number.isNaN(by) && SCALES[operation ?? KroArrayUtils.NONE]) || (value => value)
    list.forEach((entry, index) => {
      list[index] = scale(Number.parseFloat(entry), by)
    })
    return list
  },

  copy<T>(list: readonly T[] | undefined): T[] | undefined {
    return list?.slice()
  },

  getIndex(list: readonly unknown[], item: unknown): number {
    return list.indexOf(item)
  },

  getLastIndex(list: readonly unknown[], item: unknown): number {
    return list.lastIndexOf(item)
  },

  /** Returns the index of the smallest number, ignoring 0, or -1. */
  getMinIndex(list: readonly unknown[]): number {
    return indexOfLeast(list, 1)
  },

  /** Returns the index of the largest number, ignoring 0, or -1. */
  getMaxIndex(list: readonly unknown[]): number {
    return indexOfLeast(list, -1)
  },

  equals(a: readonly unknown[] | undefined, b: readonly unknown[] | undefined): boolean {
    if (!a || !b) return !a && !b
    return a.length === b.length && a.every((entry, index) => entry === b[index])
  },

  /** Compares loosely: the number 3 also matches the text '3'. */
  indexOf(list: readonly unknown[] | undefined, value: unknown): number {
    return list?.findIndex(entry => looselyEqual(entry, value)) ?? -1
  },
}
KroObj.createSubclass(KroArrayUtils, KroObj, 'KroArrayUtils')

export const KroStringUtils = {
  trim: (text: string): string => text.trim(),
  ltrim: (text: string): string => text.trimStart(),
  rtrim: (text: string): string => text.trimEnd(),
  endsWith: (text: string, suffix: string): boolean => text.endsWith(suffix),
}
KroObj.createSubclass(KroStringUtils, KroObj, 'KroStringUtils')

const SCALES: Record<number, (value: number, by: number) => number> = {
  [KroArrayUtils.ADD]: (value, by) => value + by,
  [KroArrayUtils.SUB]: (value, by) => value - by,
  [KroArrayUtils.DIV]: (value, by) => value / by,
  [KroArrayUtils.MULT]: (value, by) => value * by,
  [KroArrayUtils.MOD]: (value, by) => value % by,
}

/** Returns the index of the smallest number, or with a sign of -1 that of the largest. */
function indexOfLeast(list: readonly unknown[], sign: 1 | -1): number {
  let found = -1
  let least = Number.MAX_VALUE
  list.forEach((value, index) => {
    if (typeof value !== 'number' || !value || !(value * sign < least)) return
    found = index
    least = value * sign
  })
  return found
}

function looselyEqual(a: unknown, b: unknown): boolean {
  if (typeof a === 'object' || typeof b === 'object') return a === b || (a ?? b ?? null) === null
  // biome-ignore lint/suspicious/noDoubleEquals: lists from options hold numbers as texts
  return a == b
}
