import { KroObj } from '../core/obj.ts'
import { KroSolidFill } from '../draw/fills.ts'
import { KroMath } from '../draw/math.ts'
import { KroCSSStyle } from './css-style.ts'
import type { KroText } from './text.ts'
import { KroTextArea } from './text-area.ts'

type FontArgs = [
  size?: number,
  color?: string,
  alpha?: number,
  name?: string,
  bold?: boolean,
  italic?: boolean,
  underline?: boolean,
]

/** The font of texts that components draw themselves. Components access its fields directly. */
export class KroFont extends KroObj {
  declare size: number
  declare color: string
  declare alpha: number
  /** The font family. */
  declare name: string | undefined
  declare bold: boolean
  declare italic: boolean
  declare underline: boolean

  constructor(...args: FontArgs) {
    super()
    if (new.target === KroFont) this.Init(...args)
  }

  Init(...[size, color, alpha, name, bold = false, italic = false, underline = false]: FontArgs): void {
    this.size = KroMath.numberIn(size) ?? 12
    this.color = color || '#000000'
    this.alpha = KroMath.numberIn(alpha) ?? 1
    this.name = name
    this.bold = bold
    this.italic = italic
    this.underline = underline
  }

  getSize(): number {
    return this.size
  }

  getAlpha(): number {
    return this.alpha
  }

  getColor(): string {
    return this.color
  }

  getName(): string | undefined {
    return this.name
  }

  isBold(): boolean {
    return this.bold
  }

  isItalic(): boolean {
    return this.italic
  }

  isUnderline(): boolean {
    return this.underline
  }

  getCSSStyle(): KroCSSStyle {
    const style = letterStyle(this)
    style.setStyle('color', this.color)
    return style
  }
}
KroObj.createSubclass(KroFont, KroObj, 'KroFont')

export const KroTextUtils = {
  /** Applies the font to the text. The colour is set as the fill, since a fill has an alpha. */
  applyFont(text: KroText, font: KroFont): void {
    text.setFill(new KroSolidFill(font.color, font.alpha))
    text.alignBaseline()
    text.setCSSStyle(letterStyle(font))
  },

  /** Converts line feeds and `<br>` to the line breaks of text areas, and removes empty lines. */
  formatTextString(tooltip?: string): string {
    const lines = tooltip?.split(/\n|<br>/) ?? []
    return lines.filter(line => line).join(KroTextArea.NEW_LINE)
  },
}
KroObj.createSubclass(KroTextUtils, KroObj, 'KroTextUtils')

function letterStyle(font: KroFont): KroCSSStyle {
  const style = new KroCSSStyle()
  if (font.name) style.setStyle('font-family', font.name)
  style.setStyle('font-size', String(font.size))
  if (font.bold) style.setStyle('font-weight', 'bold')
  if (font.italic) style.setStyle('font-style', 'italic')
  if (font.underline) style.setStyle('text-decoration', 'underline')
  return style
}
