import type { ZovTag } from '../document/zov-tag.ts'

/** Turns a value of the model into the text that the user sees, and back. Neither way throws. */
export interface Converter {
  getAsString(value: unknown): string
  /** Absent for a text that cannot be read: nothing is written then, and the message names the field by its label. */
  getAsObject(text: string | null | undefined, label?: string): unknown
  /** A text without what only groups its digits. */
  ungroup?(text: string): string
}

type ConverterFactory = (tag: ZovTag, label?: string) => Converter

const factories = new Map<string, ConverterFactory>()

/** Registers what makes the converters of a child tag such as "convertNumber". */
export function registerConverter(tagName: string, factory: ConverterFactory): void {
  factories.set(tagName, factory)
}

export function findConverterFactory(tagName: string): ConverterFactory | undefined {
  return factories.get(tagName)
}
