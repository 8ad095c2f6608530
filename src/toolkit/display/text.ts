import { KroObj } from '../core/obj.ts'
import type { KroRectangle } from '../draw/values.ts'
import { type KroContainer, KroShape } from './container.ts'
import type { KroContext } from './context.ts'
import { KroCSSStyle } from './css-style.ts'
import type { KroDisplayable } from './displayable.ts'
import type { PlatformText } from './platform-types.ts'

/**
 * One line of text. It can be cut with an ellipsis to a width or to a number of characters, or fitted into a
 * box. It has its size before it is on the page.
 */
export class KroText extends KroShape {
  static readonly ELLIPSIS = '...'
  /** What is left of a name that is cut has to say at least as much. */
  static readonly LEAST_NAME = 'Name...'

  declare _impl: PlatformText
  /** The whole text; undefined while only the constructor has given one. */
  declare _text: string | undefined
  declare _truncateAt: number | undefined
  /** Counts while it is above 0. */
  declare _maxw: number
  declare _defTrunc: boolean
  /** What is shown lacks a part of the text. */
  declare _bTruncated: boolean
  /** The text waits to be cut. */
  declare _bTooWide: boolean
  /** What was shown before the maximum width cut it, and whether a part was missing then. */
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

  /** The whole text. */
  getText(): string | undefined {
    return this._text
  }

  setText(text?: string): void {
    this._text = text
    this.DoSetText(text)
  }

  /** What is shown. */
  getTextString(): string {
    return this._impl.getTextString()
  }

  /** Shows the text as it is, whatever the limits. */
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

  /** Limits the number of characters, the ellipsis among them. */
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

  /** With `defer` a text that is too wide is only marked, until `truncateTexts` or this cuts it. */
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

  /** Cuts the texts now, deferred or not. */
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

  /** How large another line would be in the look of this text. */
  measureText(line: string): KroRectangle {
    return this._impl.measureText(line)
  }

  /**
   * Cuts the text until it fits into the space. Answers the text, detached, or undefined when it does not fit.
   */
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

  /** Like `truncateToSpace`, for a caller who judges by the box of the text whether it fits. */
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

  /** The text starts at x, as at first, has its middle there, or ends there. */
  alignStart(): void {
    this._impl.alignStart()
  }

  alignMiddle(): void {
    this._impl.alignMiddle()
  }

  alignEnd(): void {
    this._impl.alignEnd()
  }

  /** The text has its top at y, as at first, its middle, its bottom or its baseline. */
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

  /** Writes in letters of another size than the style says, as a share of that. */
  scaleFont(scale: number): void {
    this.setFontSize(
      scale * Number.parseFloat(this.getCSSStyle()?.getFontSize() ?? KroCSSStyle.DEFAULT_FONT_SIZE),
    )
  }

  /** Shows the whole text again and cuts it anew. */
  override setCSSStyle(style: KroCSSStyle | undefined): void {
    super.setCSSStyle(style)
    this._dim = undefined
    if (this._text === undefined) this.setMaxWidth(this._maxw)
    else this.setText(this.getText())
  }

  /** A text that waits to be cut is as wide as it may be. */
  override getDimensions(target?: KroDisplayable): KroRectangle {
    const box = super.getDimensions(target)
    if (this._bTooWide && this._defTrunc && !this._dim) box.w = this._maxw
    return box
  }

  /** The box of what is shown, measured once. */
  getCachedDims(): KroRectangle {
    this._dim ??= this.GetDimsForCaching()
    return this._dim
  }

  GetDimsForCaching(): KroRectangle {
    return super.getDimensions()
  }

  /** What is shown, and the way to change it that changes nothing else. */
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

  /** The text within the limit, ellipsis included. */
  DoTruncateAt(text?: string, limit?: number): string | undefined {
    this._bTooWide = false
    this._bTruncated = !!text && !!limit && text.length > limit
    if (!this._bTruncated) return text
    return beginningOf(text!, limit! - KroText.ELLIPSIS.length) + KroText.ELLIPSIS
  }

  /** Cuts what is shown to the maximum width. */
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

/** The longest beginning of the text that fits with the ellipsis, or the ellipsis alone. */
export function truncateToWidth(text: string, width: number, meter: TextMeter): string {
  const cut = (length: number) => beginningOf(text, length) + KroText.ELLIPSIS
  return cut(largestThat(length => meter.measureText(cut(length)).w <= width, text.length))
}

/** The largest whole number up to `most` that fits, or 0. What is smaller than one that fits must fit too. */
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

/** Up to so many UTF-16 units, and never a part of a character, nor of a number: that would be another one. */
function beginningOf(text: string, length: number): string {
  if (length <= 0) return ''
  const beginning = text.slice(0, characters.segment(text).containing(length)?.index)
  return /^[.,]?\p{Nd}/u.test(text.slice(beginning.length))
    ? beginning.replace(/\s*\p{Nd}[\p{Nd}.,]*$/u, '')
    : beginning
}
