import type { KroContext } from '../core/context.ts'
import { KroObj } from '../core/obj.ts'
import type { KroRectangle } from '../draw/values.ts'
import type { PlatformTextArea } from './platform-object.ts'
import { KroText, largestThat, type TextMeter, truncateToWidth } from './text.ts'

/**
 * A text of several lines. Within a maximum width it is wrapped at its line feeds and between words, and what
 * goes beyond the number of lines or the height is left out, with an ellipsis in its place. Without a maximum
 * width all is one line; for line feeds alone set a width beyond that of any line.
 */
export class KroTextArea extends KroText {
  static readonly NEW_LINE = '\n'

  declare _impl: PlatformTextArea
  declare _bWordWrap: boolean
  declare _maxLines: number
  declare _maxHeight: number
  /** The text as its line feeds part it; wrapping always starts here. */
  declare _lines: string[] | undefined
  declare _numLines: number
  /** Of the lines shown, the greatest width and height. */
  declare _widest: number | undefined
  declare _tallest: number | undefined

  constructor(context?: KroContext, x?: number, y?: number, id?: string) {
    super()
    if (new.target === KroTextArea) this.Init(context!, x, y, id)
  }

  override Init(context: KroContext, x?: any, y?: any, id?: any): void {
    this._impl ??= context.getImplFactory().newTextArea(x, y, id)
    super.Init(context)
    this._bWordWrap = true
    this._maxLines = -1
    this._maxHeight = -1
    this._numLines = 1
  }

  getNumLines(): number {
    return this.isWrappingEnabled() ? this._numLines : 1
  }

  /** Extra space between lines. */
  getLeading(): number {
    return this._impl.getLeading()
  }

  setLeading(leading: number): void {
    this._impl.setLeading(leading)
  }

  /** The limits count from the next text or width on; -1 is none. */
  getMaxLines(): number {
    return this._maxLines
  }

  setMaxLines(count: number): void {
    this._maxLines = count
  }

  setMaxHeight(height: number): void {
    this._maxHeight = height
  }

  isWordWrap(): boolean {
    return this._bWordWrap
  }

  setWordWrap(wrap: boolean): void {
    this._bWordWrap = wrap
  }

  isWrappingEnabled(): boolean {
    return this._bWordWrap && this._maxw > 0 && !!this._lines
  }

  /** The back end lines up the lines by these. */
  _getMaxTextWidth(): number {
    return this._widest ?? this._maxw
  }

  _getMaxTextHeight(): number | undefined {
    return this._tallest
  }

  override DoSetText(text?: string): void {
    const rest = this.DoTruncateAt(text, this.getTruncateAt())
    this._dim = undefined
    this._lines = rest ? rest.split(KroTextArea.NEW_LINE) : undefined
    if (!this.isWrappingEnabled()) this._setText(rest ?? '')
    this._ProcessText()
  }

  override _ProcessText(): void {
    if (this.isWrappingEnabled()) this._wrapText()
    else super._ProcessText()
  }

  _wrapText(): void {
    this._bTruncated = this._lines!.join(KroTextArea.NEW_LINE) !== this._text
    const lines = this._wrapLines()
    const bounds = lines.map(({ box }) => box)
    this._widest = Math.max(...bounds.map(({ w }) => w))
    this._tallest = Math.max(...bounds.map(({ h }) => h))
    this._numLines = lines.length
    this._impl.setText(
      lines.map(({ text }) => text),
      bounds,
    )
  }

  _wrapLines(): Line[] {
    const lines: Line[] = []
    const pending = [...this._lines!]
    let height = 0
    while (pending.length > 0) {
      const whole = pending.shift()!
      let text = whole
      let box = this._impl.measureText(text)

      const isTooWide = box.w > this._maxw
      const end = isTooWide ? endOfLine(text, this._maxw, this._impl) : undefined
      if (end) {
        text = whole.slice(0, end).trimEnd()
        pending.unshift(whole.slice(end))
      }

      const isLast = lines.length + 1 === this._maxLines
      const isLowest = this._maxHeight > -1 && height + 2 * box.h > this._maxHeight
      if ((isTooWide && !end) || (pending.length > 0 && (isLast || isLowest))) {
        text = truncateToWidth(text.trimEnd(), this._maxw, this._impl)
        pending.length = 0
        this._bTruncated = true
      }

      if (text !== whole) box = this._impl.measureText(text)
      lines.push({ text, box })
      height += box.h
    }
    return lines
  }
}
KroObj.createSubclass(KroTextArea, KroText, 'KroTextArea')

interface Line {
  text: string
  box: KroRectangle
}

/**
 * Where the next line begins: after the last word that fits with the white space behind it, or after the
 * first word even if that is too wide. Undefined for a single word.
 */
function endOfLine(text: string, width: number, meter: TextMeter): number | undefined {
  const words = Array.from(text.matchAll(/\S+/g), word => word.index)
  const fits = (count: number) => meter.measureText(text.slice(0, words[count])).w <= width
  return words[Math.max(largestThat(fits, words.length - 1), 1)]
}
