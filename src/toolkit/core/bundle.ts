import { KroObj } from './obj.ts'

export type Replacements = string | number | readonly (string | number)[] | null

/**
 * The base of the string bundles. A subclass adds the English texts of its component; one table, which a catalog
 * of the user's language fills, has the translations of all.
 */
export class KroBundle extends KroObj {
  /** Puts the replacements in the places of `{0}`, `{1}` and so on. */
  static format(pattern: string, replacements: readonly (string | number)[]): string {
    return pattern.replace(/\{(\d+)\}/g, (place, index) => String(replacements[Number(index)] ?? place))
  }

  /** The text itself, with its replacements. */
  getTranslatedString(text: string, replacements?: Replacements): string {
    if (replacements == null) return text
    return KroBundle.format(text, typeof replacements === 'object' ? replacements : [replacements])
  }

  /** The text that the loaded catalog has under the key, or else the default text. */
  getRBString(defaultText: string, replacements: Replacements | undefined, key: string): string {
    const { KroChartBundle_RB: catalog } = globalThis as { KroChartBundle_RB?: Record<string, string> }
    const text = catalog && Object.hasOwn(catalog, key) ? catalog[key] : undefined
    return this.getTranslatedString(text ?? defaultText, replacements)
  }
}
KroObj.createSubclass(KroBundle, KroObj, 'KroBundle')
