import { KroAgent } from '../browser/agent.ts'
import { KroObj } from '../core/obj.ts'
import { DEFAULT_FONT_COLOR, DEFAULT_FONT_FAMILY, KroCSSStyle } from './css-style.ts'
import { SKIN_KEYS, SKIN_STYLES } from './skin-styles.ts'

export interface SkinEntry {
  name: string
  value: string
}

/** The default text style, the reading direction, and the skins of components that look as on a desktop. */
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

  /** Returns the same style object each time. */
  getTVStretchWidthStyle(): KroCSSStyle {
    stretchWidthStyle ??= new KroCSSStyle('width:100%')
    return stretchWidthStyle
  },

  /** The skin selectors of each tag. */
  getTagSkinKeyMap(): Map<string, string[]> {
    skinKeys ??= parseSkinKeys(SKIN_KEYS)
    return skinKeys
  },

  /** The styles of the skin selectors. They are shared, so change only copies. */
  getStyleMap(): Map<string, KroCSSStyle> {
    skinStyles ??= parseSkinStyles(SKIN_STYLES)
    return skinStyles
  },

  /**
   * Replaces the built-in skin with that of a host. `keyEntries` map tags to comma-separated selectors, and
   * `styleEntries` map selectors to inline styles. Each is ignored if the map that it replaces is already in use.
   */
  setTagSkinKeyMap(keyEntries?: SkinEntry[], styleEntries?: SkinEntry[]): void {
    if (styleEntries?.length) skinStyles ??= parseSkinStyles(styleEntries)
    if (keyEntries?.length) skinKeys ??= parseSkinKeys(keyEntries)
  },

  /** Returns a style for each selector of the tag. It is empty if the skin has none. */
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
