import type { ZovTag } from '../document/zov-tag.ts'

/** Converts a model value to the text that the user sees, and back. Neither direction throws. */
export interface Converter {
  getAsString(value: unknown): string
  /**
   * Returns `undefined` for an unreadable text, so nothing is written. The error message names the field by its label.
   */
  getAsObject(text: string | null | undefined, label?: string): unknown
  /** Removes the group separators from a number's text. */
  ungroup?(text: string): string
}

type ConverterFactory = (tag: ZovTag, label?: string) => Converter

const factories = new Map<string, ConverterFactory>()

/** Registers the factory that creates the converters for a child tag such as "convertNumber". */
export function registerConverter(tagName: string, factory: ConverterFactory): void {
  factories.set(tagName, factory)
}

export function findConverterFactory(tagName: string): ConverterFactory | undefined {
  return factories.get(tagName)
}
