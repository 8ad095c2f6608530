import { KroAgent } from '../browser/agent.ts'
import { KroObj } from '../core/obj.ts'
import { DEFAULT_FONT_COLOR, DEFAULT_FONT_FAMILY, KroCSSStyle } from './css-style.ts'
import { SKIN_KEYS, SKIN_STYLES } from './skin-styles.ts'

export interface SkinEntry {
  name: string
  value: string
}

/**
 * The default look of texts, the reading direction, and the skins of components in the style of a desktop.
 */
export const KroStyleUtils = {
  DEFAULT_FONT_FAMILY,
  DEFAULT_FONT_SIZE: KroCSSStyle.DEFAULT_FONT_SIZE,
  DEFAULT_FONT_COLOR,

  getDefaultTextStyle: (): KroCSSStyle => KroCSSStyle.createDefaultTextStyle(),

  isLocaleR2L: (): boolean => KroAgent.getAgent().isRightToLeft(),

  _getTextAlignAttr(isRightAligned: boolean): string {
    return `text-align:${isRightAligned === KroStyleUtils.isLocaleR2L() ? 'left' : 'right'}`
  },

  getBackgroundPositionAttr(): string {
    return `background-position:${KroStyleUtils.isLocaleR2L() ? 'right' : 'left'} bottom`
  },

  /** One style for all. */
  getTVStretchWidthStyle(): KroCSSStyle {
    stretchWidthStyle ??= new KroCSSStyle('width:100%')
    return stretchWidthStyle
  },

  /** The skin selectors of each tag. */
  getTagSkinKeyMap(): Map<string, string[]> {
    skinKeys ??= parseSkinKeys(SKIN_KEYS)
    return skinKeys
  },

  /** The styles of the skin selectors. To change one, change a copy. */
  getStyleMap(): Map<string, KroCSSStyle> {
    skinStyles ??= parseSkinStyles(SKIN_STYLES)
    return skinStyles
  },

  /**
   * Puts a host's skin in place of the built-in one. Its entries are selectors, parted by commas, for a tag,
   * and an inline style for a selector. Each of the two counts only before it is first asked for.
   */
  setTagSkinKeyMap(keyEntries?: SkinEntry[], styleEntries?: SkinEntry[]): void {
    if (styleEntries?.length) skinStyles ??= parseSkinStyles(styleEntries)
    if (keyEntries?.length) skinKeys ??= parseSkinKeys(keyEntries)
  },

  /** One style for each selector of the tag, empty where the skin has none. */
  getDefaultCSSStyle(tag: string): KroCSSStyle[] {
    const selectors = (tag && KroStyleUtils.getTagSkinKeyMap().get(tag)) || []
    return selectors.map(selector => KroStyleUtils.getStyleClass(selector) ?? new KroCSSStyle())
  },

  getStyleClass(selector: string): KroCSSStyle | undefined {
    return KroStyleUtils.getStyleMap().get(selector)
  },

  cloneStyles(styles: KroCSSStyle[] = []): KroCSSStyle[] {
    return styles.map(style => style.clone())
  },
}
KroObj.createSubclass(KroStyleUtils, KroObj, 'KroStyleUtils')

let skinKeys: Map<string, string[]> | undefined
let skinStyles: Map<string, KroCSSStyle> | undefined
let stretchWidthStyle: KroCSSStyle | undefined

function parseSkinKeys(entries: SkinEntry[]): Map<string, string[]> {
  return new Map(complete(entries).map(({ name, value }) => [name, value.split(',')]))
}

function parseSkinStyles(entries: SkinEntry[]): Map<string, KroCSSStyle> {
  return new Map(complete(entries).map(({ name, value }) => [name, new KroCSSStyle(value)]))
}

function complete(entries: SkinEntry[]): SkinEntry[] {
  return entries.filter(({ name, value }) => name && value != null)
}
