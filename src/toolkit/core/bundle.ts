import { KroObj } from './obj.ts'

export type Replacements = string | number | readonly (string | number)[] | null

/**
 * Base class of the text bundles. Each subclass holds the English texts of its component. The translations of all
 * bundles come from one table, which the catalog of the user's language sets.
 */
export class KroBundle extends KroObj {
  /** Replaces `{0}`, `{1}` and so on. A placeholder without a replacement stays as it is. */
  static format(pattern: string, replacements: readonly (string | number)[]): string {
    return pattern.replace(/\{(\d+)\}/g, (place, index) => String(replacements[Number(index)] ?? place))
  }

  /** Returns the given text with its replacements filled in. */
  getTranslatedString(text: string, replacements?: Replacements): string {
    if (replacements == null) return text
    return KroBundle.format(text, typeof replacements === 'object' ? replacements : [replacements])
  }

  /** Returns the text that the loaded catalog has under the key, or else the default text. */
  getRBString(defaultText: string, replacements: Replacements | undefined, key: string): string {
    const { KroChartBundle_RB: catalog } = globalThis as { KroChartBundle_RB?: Record<string, string> }
    const text = catalog && Object.hasOwn(catalog, key) ? catalog[key] : undefined
    return this.getTranslatedString(text ?? defaultText, replacements)
  }
}
KroObj.createSubclass(KroBundle, KroObj, 'KroBundle')
