import { KroObj } from '../core/obj.ts'
import { KroColorUtils } from '../draw/color.ts'
import { type KroFill, KroSolidFill } from '../draw/fills.ts'
import type { KroRectangle } from '../draw/values.ts'
import { type KroContainer, KroShape } from './container.ts'
import type { KroContext } from './context.ts'
import { KroCSSStyle } from './css-style.ts'
import type { KroDisplayable } from './displayable.ts'
import type { PlatformText } from './platform-types.ts'

/** In pixels. */
const HALO_WIDTH = 1.5

/**
 * One line of text. It can be cut to a width or a number of characters, with an ellipsis, or fitted into a box. Its
 * size is known even before it is on the page.
 */
export class KroText extends KroShape {
  static readonly ELLIPSIS = '...'
  /** A name that is cut must have room for at least this much. */
  static readonly LEAST_NAME = 'Name...'

  declare _impl: PlatformText
  /** The whole text; undefined as long as only the constructor has set one. */
  declare _text: string | undefined
  declare _truncateAt: number | undefined
  /** Applies only if it is above 0. */
  declare _maxw: number
  declare _defTrunc: boolean
  /** Whether a part of the text is cut off. */
  declare _bTruncated: boolean
  /** Whether the text is too wide and still has to be cut. */
  declare _bTooWide: boolean
  /** The text shown before it was cut to the maximum width, and whether a part was already missing then. */
  declare _uncut: { text: string; isTruncated: boolean } | undefined

  constructor(context?: KroContext, text?: string, x?: number, y?: number, id?: string) {
    super()
    if (new.target === KroText) this.Init(context!, text, x, y, id)
  }

  override Init(context: KroContext, text?: any, x?: any, y?: any, id?: string): void {
    this._impl ??= context.getImplFactory().newText(text, x, y, id)
    super.Init(context)
    this._maxw = -1
    this._defTrunc = false
    this._bTruncated = false
    this._bTooWide = false
    this.alignTop()
  }

  /** Returns the whole text, even if it is cut. */
  getText(): string | undefined {
    return this._text
  }

  setText(text?: string): void {
    this._text = text
    this.DoSetText(text)
  }

  /** Returns the text as shown. */
  getTextString(): string {
    return this._impl.getTextString()
  }

  /** Shows the text unchanged, regardless of the limits. */
  setTextString(text?: string): void {
    this._text = text
    this._impl.setTextString(text)
    this._dim = undefined
    this._uncut = undefined
    this._bTruncated = false
  }

  isTruncated(): boolean {
    return this._bTruncated || this._bTooWide
  }

  getTruncateAt(): number | undefined {
    return this._truncateAt
  }

  /** Limits the number of characters, including the ellipsis. */
  setTruncateAt(limit?: number): void {
    this._truncateAt = limit
    this.DoSetText(this.getText() ?? this._getText())
  }

  setMaxWidth(width: number): void {
    this._maxw = width
    this._showUncut()
    this._ProcessText()
  }

  _showUncut(): void {
    if (!this._uncut) return
    this._setText(this._uncut.text)
    this._dim = undefined
    this._bTruncated = this._uncut.isTruncated
    this._uncut = undefined
  }

  isTruncationEnabled(): boolean {
    return this._maxw > 0
  }

  /** With `defer`, a text that is too wide is only marked until `truncateTexts` or this method cuts it. */
  truncateText(defer?: boolean): void {
    this.setTruncationDeferred(!!defer)
    if (!defer) this._ProcessText()
  }

  isTruncationDeferred(): boolean {
    return this._defTrunc
  }

  setTruncationDeferred(defer: boolean): void {
    this._defTrunc = defer
  }

  /** Cuts the texts now, even deferred ones. */
  static truncateTexts(texts: KroText[]): void {
    for (const text of texts) {
      const isDeferred = text.isTruncationDeferred()
      text.setTruncationDeferred(false)
      try {
        text._ProcessText()
      } finally {
        text.setTruncationDeferred(isDeferred)
      }
    }
  }

  /** Draws a line around the letters, so that they are readable on any ground. */
  _setHalo(color: string, width: number): void {
    this._impl._setHalo(color, width)
  }

  /**
   * Makes the text readable on a fill. A line around its letters has the colour of the fill, since the text may extend
   * beyond it. Without a fill, the line contrasts with the letters. Where the text's own colour is readable all around,
   * letters similar to it need no line.
   */
  _adaptTo(fill?: KroFill, isReadableAround = false): void {
    const color = this.getCSSStyle()?.getStyle('color') ?? '#000000'
    const ground = fill instanceof KroSolidFill ? shadeOnWhite(fill) : undefined
    const letters = ground ? KroColorUtils.getReadable(color, ground) : color
    this.setFill(new KroSolidFill(letters))
    if (isReadableAround && KroColorUtils.getContrast(letters, color) < 4.5) return
    this._setHalo(ground ?? KroColorUtils.getReadable('#FFFFFF', color), HALO_WIDTH)
  }

  /** Returns the size of another line in the font of this text. */
  measureText(line: string): KroRectangle {
    return this._impl.measureText(line)
  }

  /** Detaches the text and cuts it until it fits into the space. Returns undefined if that is not possible. */
  truncateToSpace(_container: KroContainer, width: number, height: number): this | undefined {
    this.removeFromParent()
    let box = this.getDimensions()
    if (box.h <= height && box.w > width) {
      const text = this.getTextString()
      const averageWidth = box.w / text.length
      let rest = beginningOf(text, Math.floor(width / averageWidth) - 1)
      while (box.w > width && rest) {
        this.setTextString(rest + KroText.ELLIPSIS)
        this._bTruncated = true
        box = this.getDimensions()
        rest = beginningOf(rest, rest.length - 1)
      }
    }
    return box.h <= height && box.w <= width ? this : undefined
  }

  /** Like `truncateToSpace`, but `fits` decides by the box of the text. */
  truncateToCallback<Argument>(
    _container: KroContainer,
    fits: (box: KroRectangle, argument: Argument) => boolean,
    argument: Argument,
  ): this | undefined {
    this.removeFromParent()
    let box = this.getDimensions()
    const text = this.getTextString()
    let rest = beginningOf(text, Math.max(1, text.length - KroText.ELLIPSIS.length))
    while (rest && !fits(box, argument)) {
      this.setTextString(rest + KroText.ELLIPSIS)
      box = this.getDimensions()
      rest = beginningOf(rest, rest.length - 1)
    }
    return fits(box, argument) ? this : undefined
  }

  getX(): number {
    return this._impl.getX()
  }

  setX(x: number): void {
    this._impl.setX(x)
  }

  getY(): number {
    return this._impl.getY()
  }

  setY(y: number): void {
    this._impl.setY(y)
  }

  /** In degrees, anticlockwise about the rotate point. */
  setAngle(degrees: number): void {
    this._impl.setAngle(degrees)
  }

  setRotatePoint(cx: number, cy: number): void {
    this._impl.setRotatePoint(cx, cy)
  }

  /** The text starts at x (the default), is centred at x, or ends there. */
  alignStart(): void {
    this._impl.alignStart()
  }

  alignMiddle(): void {
    this._impl.alignMiddle()
  }

  alignEnd(): void {
    this._impl.alignEnd()
  }

  /** The text has its top (the default), middle, bottom or baseline at y. */
  alignTop(): void {
    this._impl.alignTop()
  }

  alignCenter(): void {
    this._impl.alignCenter()
  }

  alignBottom(): void {
    this._impl.alignBottom()
  }

  alignBaseline(): void {
    this._impl.alignBaseline()
  }

  setFontSize(size: number): void {
    this._impl.setFontSize(size)
    this._dim = undefined
  }

  /** Scales the font size of the style. */
  scaleFont(scale: number): void {
    this.setFontSize(
      scale * Number.parseFloat(this.getCSSStyle()?.getFontSize() ?? KroCSSStyle.DEFAULT_FONT_SIZE),
    )
  }

  /** Shows the whole text again, and cuts it to the limits. */
  override setCSSStyle(style: KroCSSStyle | undefined): void {
    super.setCSSStyle(style)
    this._dim = undefined
    if (this._text === undefined) this.setMaxWidth(this._maxw)
    else this.setText(this.getText())
  }

  /** A text that still has to be cut counts as wide as its maximum width. */
  override getDimensions(target?: KroDisplayable): KroRectangle {
    const box = super.getDimensions(target)
    if (this._bTooWide && this._defTrunc && !this._dim) box.w = this._maxw
    return box
  }

  /** Returns the box of the text as shown, which is measured only once. */
  getCachedDims(): KroRectangle {
    this._dim ??= this.GetDimsForCaching()
    return this._dim
  }

  GetDimsForCaching(): KroRectangle {
    return super.getDimensions()
  }

  /** Read and change the text as shown, without side effects. */
  _getText(): string {
    return this._impl.getText()
  }

  _setText(text?: string): void {
    this._impl.setText(text)
  }

  DoSetText(text?: string): void {
    const rest = this.DoTruncateAt(text, this.getTruncateAt())
    this._dim = undefined
    this._uncut = undefined
    this._setText(rest)
    if (rest) this._ProcessText()
  }

  /** Cuts the text to the limit, including the ellipsis. */
  DoTruncateAt(text?: string, limit?: number): string | undefined {
    this._bTooWide = false
    this._bTruncated = !!text && !!limit && text.length > limit
    if (!this._bTruncated) return text
    return beginningOf(text!, limit! - KroText.ELLIPSIS.length) + KroText.ELLIPSIS
  }

  /** Cuts the text as shown to the maximum width. */
  _ProcessText(): void {
    this._bTooWide = false
    if (!this.isTruncationEnabled()) return
    if (this.getCachedDims().w <= this._maxw) return
    if (this._defTrunc) {
      this._bTooWide = true
      return
    }
    const text = this._getText()
    this._uncut ??= { text, isTruncated: this._bTruncated }
    this._setText(truncateToWidth(text, this._maxw, this._impl))
    this._dim = undefined
    this._bTruncated = true
  }
}
KroObj.createSubclass(KroText, KroShape, 'KroText')

/** Measures lines in the font of a text. */
export type TextMeter = Pick<PlatformText, 'measureText'>

/** Returns the longest start of the text that fits together with an ellipsis, or the ellipsis alone. */
export function truncateToWidth(text: string, width: number, meter: TextMeter): string {
  const cut = (length: number) => beginningOf(text, length) + KroText.ELLIPSIS
  return cut(largestThat(length => meter.measureText(cut(length)).w <= width, text.length))
}

/** Returns the largest integer up to `most` that fits, or 0. All integers below one that fits must fit too. */
export function largestThat(fits: (value: number) => boolean, most: number): number {
  let [low, high] = [0, most + 1]
  while (low + 1 < high) {
    const middle = Math.floor((low + high) / 2)
    if (fits(middle)) low = middle
    else high = middle
  }
  return low
}

const characters = new Intl.Segmenter()

/**
 * Returns at most `length` UTF-16 units. Characters are not split, nor are numbers, which would become different ones.
 */
function beginningOf(text: string, length: number): string {
  if (length <= 0) return ''
  const beginning = text.slice(0, characters.segment(text).containing(length)?.index)
  return /^[.,]?\p{Nd}/u.test(text.slice(beginning.length))
    ? beginning.replace(/\s*\p{Nd}[\p{Nd}.,]*$/u, '')
    : beginning
}

/** What shows through a translucent fill is assumed to be white. */
function shadeOnWhite(fill: KroSolidFill): string {
  const color = fill.getColor()
  const alpha = fill.getAlpha() * KroColorUtils.getAlpha(color)
  return KroColorUtils.interpolateColor('#FFFFFF', KroColorUtils.getRGB(color), alpha)
}
