import { KroObj } from '../core/obj.ts'
import type { KroRectangle } from '../draw/values.ts'
import type { KroContext } from './context.ts'
import type { PlatformTextArea } from './platform-types.ts'
import { KroText, largestThat, type TextMeter, truncateToWidth } from './text.ts'

/**
 * A text of several lines. Within a maximum width it is wrapped at line feeds and between words, and an ellipsis
 * replaces what exceeds the maximum number of lines or height. Without a maximum width the text is a single line; with
 * an infinite one it is broken only at line feeds.
 */
export class KroTextArea extends KroText {
  static readonly NEW_LINE = '\n'

  declare _impl: PlatformTextArea
  declare _bWordWrap: boolean
  declare _maxLines: number
  declare _maxHeight: number
  /** The text split at its line feeds, from which it is wrapped each time. */
  declare _lines: string[] | undefined
  declare _numLines: number
  /** The greatest width and height of the lines shown. */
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

  /** Limits take effect with the next text or width; -1 is no limit. */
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

  /** The back end uses these to align the lines. */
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

  /** Wraps a text without showing it. */
  static wrapLines(paragraphs: readonly string[], limits: TextLimits, meter: TextMeter): WrappedText {
    const { width, lines: mostLines = -1, height: mostHeight = -1, cutsWords = false } = limits
    const lines: WrappedText['lines'] = []
    let height = 0
    for (const [at, paragraph] of paragraphs.entries()) {
      const words = startsOfWords(paragraph)
      let first = 0
      do {
        const { text, box, next } = nextLine(paragraph, words, first, width, meter)
        const hasMore = next < words.length || at + 1 < paragraphs.length
        const isLast = lines.length + 1 === mostLines
        const isLowest = mostHeight > -1 && height + 2 * box.h > mostHeight
        const isWordTooWide = box.w > width && (cutsWords || next === words.length)
        if (isWordTooWide || (hasMore && (isLast || isLowest))) {
          const cut = truncateToWidth(text.trimEnd(), width, meter)
          lines.push({ text: cut, box: meter.measureText(cut) })
          return { lines, isCut: true }
        }
        lines.push({ text, box })
        height += box.h
        first = next
      } while (first < words.length)
    }
    return { lines, isCut: false }
  }
}
KroObj.createSubclass(KroTextArea, KroText, 'KroTextArea')

/** A limit that is missing or -1 does not apply. */
export interface TextLimits {
  width: number
  lines?: number
  height?: number
  /** Whether a word that is too wide is cut even if others follow it. */
  cutsWords?: boolean
}

export interface WrappedText {
  lines: { text: string; box: KroRectangle }[]
  isCut: boolean
}

interface Line {
  text: string
  box: KroRectangle
  /** The index of the first word of the next line. */
  next: number
}

/**
 * Returns a line of as many words as fit, but at least one. `words` are the offsets at which words start. The first
 * line also includes the leading white space. A long text is not measured much further than the line reaches.
 */
function nextLine(
  paragraph: string,
  words: readonly number[],
  first: number,
  width: number,
  meter: TextMeter,
): Line {
  const start = first ? words[first]! : 0
  // Usually the rest fits. It never does if it has more characters than the line has pixels.
  if (paragraph.length - start <= width) {
    const text = paragraph.slice(start)
    const box = meter.measureText(text)
    if (box.w <= width) return { text, box, next: words.length }
  }
  const upTo = (count: number) => paragraph.slice(start, words[first + count])
  const fits = (count: number) => meter.measureText(upTo(count)).w <= width
  const most = words.length - first
  let reach = 1
  while (reach < most && fits(reach)) reach *= 2
  const count = Math.max(largestThat(fits, Math.min(reach, most)), 1)
  const isRest = count >= most
  const text = isRest ? upTo(count) : upTo(count).trimEnd()
  return { text, box: meter.measureText(text), next: isRest ? words.length : first + count }
}

/** Words between spaces, and the parts of long hyphenated words. A non-breaking space keeps a number with its unit. */
const WORDS = /[\S\u00a0\u202f]+?(?:\p{L}{3}-(?=\p{L}{3})|(?=[^\S\u00a0\u202f]|$))/gu

/** Scripts without spaces between words. */
const UNSPACED = /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmr}\p{sc=Mymr}]/u

/** Created on first use, since it loads dictionaries. */
let segmenter: Intl.Segmenter | undefined

function startsOfWords(text: string): number[] {
  return Array.from(text.matchAll(WORDS)).flatMap(({ 0: word, index }) =>
    UNSPACED.test(word) ? startsWithin(word).map(start => index + start) : index,
  )
}

/**
 * Returns the offsets at which a line may start. No line starts with closing punctuation or ends with an opening
 * bracket, and a number stays with what it counts.
 */
function startsWithin(word: string): number[] {
  segmenter ??= new Intl.Segmenter(undefined, { granularity: 'word' })
  return Array.from(segmenter.segment(word))
    .filter(({ segment, index, isWordLike }) => {
      const isBeginning = isWordLike || /^\p{Ps}/u.test(segment)
      return !index || (isBeginning && !/[\p{Ps}\p{Nd}]$/u.test(word.slice(0, index)))
    })
    .map(({ index }) => index)
}
