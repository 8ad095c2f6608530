import { KroObj } from '../core/obj.ts'
import type { KroRectangle } from '../draw/values.ts'
import type { KroContext } from './context.ts'
import type { PlatformTextArea } from './platform-types.ts'
import { KroText, largestThat, type TextMeter, truncateToWidth } from './text.ts'

/**
 * A text of several lines. Within a maximum width it is wrapped at its line feeds and between words, and what
 * goes beyond the number of lines or the height is left out, with an ellipsis in its place. Without a maximum
 * width all is one line; with an infinite one only its line feeds part it.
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
    this._lines = rest ? String(rest).split(KroTextArea.NEW_LINE) : undefined
    if (!this.isWrappingEnabled()) this._setText(rest ?? '')
    this._ProcessText()
  }

  override _ProcessText(): void {
    if (this.isWrappingEnabled()) this._wrapText()
    else super._ProcessText()
  }

  _wrapText(): void {
    const limits = { width: this._maxw, lines: this._maxLines, height: this._maxHeight }
    const { lines, isCut } = KroTextArea.wrapLines(this._lines!, limits, this._impl)
    this._bTruncated = isCut || this._lines!.join(KroTextArea.NEW_LINE) !== this._text
    const bounds = lines.map(({ box }) => box)
    this._widest = Math.max(...bounds.map(({ w }) => w))
    this._tallest = Math.max(...bounds.map(({ h }) => h))
    this._numLines = lines.length
    this._impl.setText(
      lines.map(({ text }) => text),
      bounds,
    )
  }

  /** For whoever needs to know how a text would be wrapped. */
  static wrapLines(paragraphs: readonly string[], limits: TextLimits, meter: TextMeter): WrappedText {
    const { width, lines: mostLines = -1, height: mostHeight = -1, cutsWords = false } = limits
    const lines: WrappedText['lines'] = []
    const pending = [...paragraphs]
    let height = 0
    let isCut = false
    while (pending.length > 0) {
      const whole = pending.shift()!
      let text = whole
      let box = meter.measureText(text)

      const isTooWide = box.w > width
      const end = isTooWide ? endOfLine(text, width, meter) : undefined
      if (end) {
        text = whole.slice(0, end).trimEnd()
        pending.unshift(whole.slice(end))
      }

      const isLast = lines.length + 1 === mostLines
      const isLowest = mostHeight > -1 && height + 2 * box.h > mostHeight
      const isWordTooWide = isTooWide && (!end || (cutsWords && meter.measureText(text).w > width))
      if (isWordTooWide || (pending.length > 0 && (isLast || isLowest))) {
        text = truncateToWidth(text.trimEnd(), width, meter)
        pending.length = 0
        isCut = true
      }

      if (text !== whole) box = meter.measureText(text)
      lines.push({ text, box })
      height += box.h
    }
    return { lines, isCut }
  }
}
KroObj.createSubclass(KroTextArea, KroText, 'KroTextArea')

/** None where they are -1 or missing. */
export interface TextLimits {
  width: number
  lines?: number
  height?: number
  /** Also a word in front of others is cut when it is too wide. */
  cutsWords?: boolean
}

export interface WrappedText {
  lines: { text: string; box: KroRectangle }[]
  isCut: boolean
}

/**
 * Where the next line begins: after the last word that fits with the white space behind it, or after the
 * first word even if that is too wide. Undefined for a single word.
 */
function endOfLine(text: string, width: number, meter: TextMeter): number | undefined {
  const words = startsOfWords(text)
  const fits = (count: number) => meter.measureText(text.slice(0, words[count])).w <= width
  return words[Math.max(largestThat(fits, words.length - 1), 1)]
}

/** What stands between blanks, and the parts of a long word that hyphens join. Some blanks hold a number and its unit together. */
const WORDS = /[\S\u00a0\u202f]+?(?:\p{L}{3}-(?=\p{L}{3})|(?=[^\S\u00a0\u202f]|$))/gu

/** Scripts that write no blanks between words. */
const UNSPACED = /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmr}\p{sc=Mymr}]/u

/** Made when it is first needed, as it loads its dictionaries. */
let segmenter: Intl.Segmenter | undefined

function startsOfWords(text: string): number[] {
  return Array.from(text.matchAll(WORDS)).flatMap(({ 0: word, index }) =>
    UNSPACED.test(word) ? startsWithin(word).map(start => index + start) : index,
  )
}

/** No line begins with what closes something, or ends with what opens something; and a number keeps what it counts. */
function startsWithin(word: string): number[] {
  segmenter ??= new Intl.Segmenter(undefined, { granularity: 'word' })
  return Array.from(segmenter.segment(word))
    .filter(({ segment, index, isWordLike }) => {
      const isBeginning = isWordLike || /^\p{Ps}/u.test(segment)
      return !index || (isBeginning && !/[\p{Ps}\p{Nd}]$/u.test(word.slice(0, index)))
    })
    .map(({ index }) => index)
}
