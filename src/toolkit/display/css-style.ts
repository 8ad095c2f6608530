import { KroObj } from '../core/obj.ts'
import {
  colorOfKeyword,
  isBorderWidth,
  isColor,
  readBorder,
  readBorderColors,
  readBorderWidth,
  readDeclarations,
  readFontSize,
  startsWithNumber,
} from './css-values.ts'

/**
 * A set of CSS properties, parsed from an inline style. Names are case-sensitive, and values are strings. Shorthands
 * are expanded and keywords replaced by `setCSSStyle`, while `setStyle` stores a value unchanged. Several texts may
 * share a style, so changing it affects all of them.
 */
export class KroCSSStyle extends KroObj {
  static readonly BACKGROUND_COLOR = 'background-color'
  static readonly BACKGROUND_IMAGE = 'background-image'
  static readonly BACKGROUND_REPEAT = 'background-repeat'
  static readonly BACKGROUND_POSITION = 'background-position'
  static readonly BORDER = 'border'
  static readonly BORDER_TOP = 'border-top'
  static readonly BORDER_BOTTOM = 'border-bottom'
  static readonly BORDER_LEFT = 'border-left'
  static readonly BORDER_RIGHT = 'border-right'
  static readonly BORDER_WIDTH = 'border-width'
  static readonly BORDER_TOP_WIDTH = 'border-top-width'
  static readonly BORDER_BOTTOM_WIDTH = 'border-bottom-width'
  static readonly BORDER_LEFT_WIDTH = 'border-left-width'
  static readonly BORDER_RIGHT_WIDTH = 'border-right-width'
  static readonly BORDER_COLOR = 'border-color'
  static readonly BORDER_TOP_COLOR = 'border-top-color'
  static readonly BORDER_BOTTOM_COLOR = 'border-bottom-color'
  static readonly BORDER_LEFT_COLOR = 'border-left-color'
  static readonly BORDER_RIGHT_COLOR = 'border-right-color'
  static readonly BORDER_RADIUS = 'border-radius'
  static readonly BORDER_TOP_LEFT_RADIUS = 'border-top-left-radius'
  static readonly BORDER_TOP_RIGHT_RADIUS = 'border-top-right-radius'
  static readonly BORDER_BOTTOM_RIGHT_RADIUS = 'border-bottom-right-radius'
  static readonly BORDER_BOTTOM_LEFT_RADIUS = 'border-bottom-left-radius'
  static readonly MARGIN = 'margin'
  static readonly MARGIN_TOP = 'margin-top'
  static readonly MARGIN_BOTTOM = 'margin-bottom'
  static readonly MARGIN_LEFT = 'margin-left'
  static readonly MARGIN_RIGHT = 'margin-right'
  static readonly PADDING = 'padding'
  static readonly PADDING_TOP = 'padding-top'
  static readonly PADDING_BOTTOM = 'padding-bottom'
  static readonly PADDING_LEFT = 'padding-left'
  static readonly PADDING_RIGHT = 'padding-right'
  static readonly COLOR = 'color'
  static readonly FONT_FAMILY = 'font-family'
  static readonly FONT_SIZE = 'font-size'
  static readonly FONT_STYLE = 'font-style'
  static readonly FONT_WEIGHT = 'font-weight'
  static readonly TEXT_DECORATION = 'text-decoration'
  static readonly TEXT_ALIGN = 'text-align'
  static readonly HEIGHT = 'height'
  static readonly WIDTH = 'width'
  static readonly BORDER_TYPE = 'border-type'
  static readonly FILL_TYPE = 'fill-type'

  static readonly NONE = 'none'
  static readonly NO_REPEAT = 'no-repeat'
  static readonly REPEAT = 'repeat'
  static readonly REPEAT_X = 'repeat-x'
  static readonly REPEAT_Y = 'repeat-y'
  static readonly AUTO = 'auto'
  /** The margin that "auto" stands for. */
  static readonly AUTO_MARGIN = '8'
  static readonly DEFAULT_FONT_SIZE = '11'

  declare _styles: Map<string, string>

  constructor(inlineStyle?: string) {
    super()
    if (new.target === KroCSSStyle) this.Init(inlineStyle)
  }

  Init(inlineStyle?: string): void {
    this._styles = new Map()
    this.parseInlineStyle(inlineStyle)
  }

  parseInlineStyle(inlineStyle?: string): void {
    for (const [name, value] of readDeclarations(inlineStyle)) this.setCSSStyle(name, value)
  }

  /** Stores a declaration, with shorthands expanded and keywords replaced. */
  setCSSStyle(name: string, value: string): void {
    this[SETTERS.get(name) ?? 'setStyle'](name, value)
  }

  getStyle(name: string): string | undefined {
    return this._styles.get(name)
  }

  /** Stores the value unchanged. */
  setStyle(name: string, value: string): void {
    this._styles.set(name, value)
  }

  setColor(name: string, value: string): void {
    this.setStyle(name, value)
  }

  /** Stores a colour, with a keyword replaced by its value. */
  setColorString(name: string, value: string): void {
    this.setStyle(name, colorOfKeyword(value) ?? value)
  }

  _setFontSize(name: string, value: string): void {
    this.setStyle(name, readFontSize(value, KroCSSStyle.DEFAULT_FONT_SIZE))
  }

  setBorderWidthShorthand(name: string, value: string): void {
    this._setSides(name, value.split(' ').map(readBorderWidth))
  }

  setBorderColorShorthand(name: string, value: string): void {
    this._setSides(name, KroCSSStyle.parseBorderColorString(name, value))
  }

  setPaddingShorthand(name: string, value: string): void {
    this._setSides(
      name,
      value.split(' ').map(padding => padding.trim()),
    )
  }

  setMarginShorthand(name: string, value: string): void {
    this._setSides(
      name,
      value.split(' ').map(margin => {
        const text = margin.trim()
        return text === KroCSSStyle.AUTO ? KroCSSStyle.AUTO_MARGIN : text
      }),
    )
  }

  /** Line styles such as "solid" are ignored. */
  setBorderShorthand(_name: string, value: string): void {
    for (const { color, width } of readBorder(value)) {
      if (color) this._setSides('border-color', [color])
      if (width) this._setSides('border-width', [readBorderWidth(width)])
    }
  }

  /** Sets only one side. */
  setBorderSide(side: string, value: string): void {
    for (const { color, width } of readBorder(value)) {
      if (color) this.setStyle(`${side}-color`, color)
      if (width) this.setStyle(`${side}-width`, width)
    }
  }

  /** All corners get the first horizontal radius and, if there is exactly one, the vertical radius: "10px 5px". */
  setBorderRadius(name: string, value: string): void {
    const [horizontal = [], vertical = [], ...rest] = value.split('/').map(part => part.trim().split(' '))
    const radii = [horizontal[0] ?? '']
    if (vertical.length === 1 && rest.length === 0) radii.push(...vertical)
    this.setStyle(name, radii.map(radius => (startsWithNumber(radius) ? radius : '0px')).join(' '))
    for (const corner of ['top-left', 'top-right', 'bottom-right', 'bottom-left']) {
      this._styles.delete(`border-${corner}-radius`)
    }
  }

  /** Two values are replaced by the single keyword that means the same. */
  setBackgroundRepeat(name: string, value: string): void {
    const [x, y, ...rest] = value.split(' ')
    let repeat = value
    if (rest.length === 0) {
      if (x === y) repeat = x!
      else if (x === 'repeat' && y === 'no-repeat') repeat = 'repeat-x'
      else if (x === 'no-repeat' && y === 'repeat') repeat = 'repeat-y'
    }
    this.setStyle(name, repeat)
  }

  getMarginTop(): number {
    return this._getSideWidth('margin-top', 'margin')
  }
  getMarginRight(): number {
    return this._getSideWidth('margin-right', 'margin')
  }
  getMarginBottom(): number {
    return this._getSideWidth('margin-bottom', 'margin')
  }
  getMarginLeft(): number {
    return this._getSideWidth('margin-left', 'margin')
  }

  getBorderTopWidth(): number {
    return this._getSideWidth('border-top-width', 'border-width')
  }
  getBorderRightWidth(): number {
    return this._getSideWidth('border-right-width', 'border-width')
  }
  getBorderBottomWidth(): number {
    return this._getSideWidth('border-bottom-width', 'border-width')
  }
  getBorderLeftWidth(): number {
    return this._getSideWidth('border-left-width', 'border-width')
  }

  /** Returns the width of all sides, or else of the first side that has one. */
  getBorderWidth(): string {
    const names = ['border-width', ...SIDES.map(side => `border-${side}-width`)]
    return names.map(name => this.getStyle(name)).find(width => width) ?? '0'
  }

  getPaddingTop(): number {
    return this._getSideWidth('padding-top', 'padding')
  }
  getPaddingRight(): number {
    return this._getSideWidth('padding-right', 'padding')
  }
  getPaddingBottom(): number {
    return this._getSideWidth('padding-bottom', 'padding')
  }
  getPaddingLeft(): number {
    return this._getSideWidth('padding-left', 'padding')
  }

  getWidth(): string | undefined {
    return this.getStyle('width')
  }

  getHeight(): string | undefined {
    return this.getStyle('height')
  }

  getFontSize(): string | undefined {
    return this.getStyle('font-size')
  }

  /** The font size, unless it is in em. */
  getAbsoluteFontSize(): string | undefined {
    const size = this.getFontSize()
    return size && !KroCSSStyle.isValueInEM(size) ? size : undefined
  }

  /** Returns the URL of the image, or "none". */
  getBackgroundImage(): string | undefined {
    const image = this.getStyle('background-image')
    const address = image && (/^url\((.*)\)$/s.exec(image)?.[1] ?? image)
    return address && (/^(['"])(.*)\1$/s.exec(address)?.[2] ?? address)
  }

  /**
   * Converts em lengths to pixels, relative to the style's own font size if it has one. Returns whether all lengths,
   * apart from the font size itself, could be converted.
   */
  resolveEM(fontSize?: string): boolean {
    let base = fontSize
    if (this.getFontSize()) {
      const isResolved = this._resolveEM('font-size', fontSize)
      base = isResolved ? this.getFontSize() : undefined
    }
    return LENGTHS.every(name => this._resolveEM(name, base))
  }

  /** Copies only the supported properties. */
  override clone(): KroCSSStyle {
    return new KroCSSStyle().merge(this)
  }

  /** Copies all values of the other style. */
  merge(other: KroCSSStyle): this {
    for (const name of SUPPORTED) {
      const value = other.getStyle(name)
      if (value) this.setStyle(name, value)
    }
    return this
  }

  /** Copies the values of the other style that this one lacks. */
  mergeUnder(other: KroCSSStyle): this {
    for (const name of SUPPORTED) {
      const value = other.getStyle(name)
      if (value && !this.getStyle(name)) this.setStyle(name, value)
    }
    return this
  }

  /** Returns an inline style of the named properties, without those that are not set. */
  toInlineStyle(names: readonly string[]): string {
    return names
      .filter(name => this._styles.has(name))
      .map(name => `${name}:${this.getStyle(name)}; `)
      .join('')
  }

  override toString(): string {
    return this.toInlineStyle(SUPPORTED)
  }

  /** Returns the side's own value, or else that of the shorthand, as an integer. */
  _getSideWidth(side: string, shorthand: string): number {
    return KroCSSStyle.toInteger(this.getStyle(side) || this.getStyle(shorthand))
  }

  /** Returns false when the value is in em and no font size is given. */
  _resolveEM(name: string, fontSize?: string): boolean {
    const value = this.getStyle(name)
    if (!value || !KroCSSStyle.isValueInEM(value)) return true
    if (!fontSize) return false
    this.setStyle(name, `${Number.parseFloat(value) * Number.parseFloat(fontSize)}px`)
    return true
  }

  /**
   * Stores a single value under the shorthand, for all sides. Two to four values are stored as top, right, bottom and
   * left, where a missing one is copied from the opposite side. Any other number of values is ignored.
   */
  _setSides(shorthand: string, values: string[]): void {
    const [top, right = top, bottom = top, left = right] = values
    if (top === undefined || values.length > 4) return
    const names = SIDES.map(side => shorthand.replace(/^(border|padding|margin)/, `$1-${side}`))
    if (values.length === 1) {
      for (const name of names) this._styles.delete(name)
      this.setStyle(shorthand, top)
    } else {
      names.forEach((name, i) => {
        this.setStyle(name, [top, right, bottom, left][i]!)
      })
    }
  }

  static createDefaultTextStyle(): KroCSSStyle {
    const style = new KroCSSStyle()
    style.setStyle('font-family', DEFAULT_FONT_FAMILY)
    style.setStyle('font-size', `${KroCSSStyle.DEFAULT_FONT_SIZE}px`)
    style.setStyle('color', DEFAULT_FONT_COLOR)
    return style
  }

  /** Merges the styles into a new one. Later styles take precedence. */
  static mergeStyles(styles: KroCSSStyle[] = []): KroCSSStyle {
    return styles.reduce((merged, style) => merged.merge(style), new KroCSSStyle())
  }

  /** Returns the integer at the start of the value, or 0 without a value. */
  static toInteger(value?: string): number {
    return value ? Number.parseInt(value, 10) : 0
  }

  static isInheritable(name: string): boolean {
    return ['color', 'font-family', 'font-size', 'font-style', 'font-weight', 'text-align'].includes(name)
  }

  static isValueInEM(value: string): boolean {
    return /em/i.test(value)
  }

  static isColorVal(value: string): boolean {
    return isColor(value)
  }

  static isBorderWidthVal(value: string): boolean {
    return isBorderWidth(value)
  }

  static parseBorderColorString(_name: string, value: string): string[] {
    return readBorderColors(value)
  }
}
KroObj.createSubclass(KroCSSStyle, KroObj, 'KroCSSStyle')

export const DEFAULT_FONT_FAMILY = 'Tahoma,Verdana,Helvetica,sans-serif'
export const DEFAULT_FONT_COLOR = 'black'

type Setter =
  | '_setFontSize'
  | 'setBackgroundRepeat'
  | 'setBorderColorShorthand'
  | 'setBorderRadius'
  | 'setBorderShorthand'
  | 'setBorderSide'
  | 'setBorderWidthShorthand'
  | 'setColorString'
  | 'setMarginShorthand'
  | 'setPaddingShorthand'

const SETTERS = new Map<string, Setter>([
  ['background-repeat', 'setBackgroundRepeat'],
  ['color', 'setColorString'],
  ['background-color', 'setColorString'],
  ['border-top-color', 'setColorString'],
  ['border-bottom-color', 'setColorString'],
  ['border-left-color', 'setColorString'],
  ['border-right-color', 'setColorString'],
  ['border-top', 'setBorderSide'],
  ['border-bottom', 'setBorderSide'],
  ['border-left', 'setBorderSide'],
  ['border-right', 'setBorderSide'],
  ['border', 'setBorderShorthand'],
  ['border-color', 'setBorderColorShorthand'],
  ['border-width', 'setBorderWidthShorthand'],
  ['border-radius', 'setBorderRadius'],
  ['padding', 'setPaddingShorthand'],
  ['margin', 'setMarginShorthand'],
  ['font-size', '_setFontSize'],
])

const SIDES = ['top', 'right', 'bottom', 'left']

/** The properties that are copied, merged and serialised, in the order of serialisation. */
const SUPPORTED = `
  background-color background-image background-repeat background-position
  border border-top border-bottom border-left border-right
  border-color border-top-color border-bottom-color border-left-color border-right-color
  border-width border-top-width border-bottom-width border-left-width border-right-width
  border-style border-top-style border-bottom-style border-left-style border-right-style
  border-radius border-top-left-radius border-top-right-radius
  border-bottom-right-radius border-bottom-left-radius
  padding padding-top padding-bottom padding-left padding-right
  margin margin-top margin-bottom margin-left margin-right
  color font-family font-size font-style font-weight text-align text-decoration
  height width -kd-outer-color -kd-inner-color fill-type border-type
`
  .trim()
  .split(/\s+/)

/** The properties that may have em lengths. */
const LENGTHS = `
  width height
  border-width border-top-width border-bottom-width border-left-width border-right-width
  margin margin-top margin-bottom margin-left margin-right
  padding padding-top padding-bottom padding-left padding-right
`
  .trim()
  .split(/\s+/)
