import { KroTextSizes, type TextLook, type TextLookName } from '../browser/text-size.ts'
import type { KroCSSStyle } from '../display/css-style.ts'
import type { PlatformText, PlatformTextArea } from '../display/platform-types.ts'
import { KroStyleUtils } from '../display/style-utils.ts'
import type { KroTextArea } from '../display/text-area.ts'
import { KroSolidFill } from '../draw/fills.ts'
import { KroRectangle } from '../draw/values.ts'
import { type Figure, type FigureClass, type FigureOf, withGeometry } from './figure.ts'

/** The state of a text that both back ends keep. */
interface TextState {
  _text: string
  _look: TextLook
  /** In degrees, clockwise. Undefined if the text is not rotated. */
  _angle: number | undefined
  _rotatePoint: { cx: number; cy: number } | undefined
  /** The box of the text without its children. */
  getTextBox(): KroRectangle
  _setLook(name: TextLookName, value: string | number | undefined): void
}

export interface TextFigure extends PlatformText, TextState {}

/** A line of a text area and its position. */
export interface TextLine {
  text: string
  box: KroRectangle
  x: number
  y: number
}

export interface TextAreaFigure extends PlatformTextArea, TextState {
  /** Empty if the text has only one line. */
  _lines: TextLine[]
  _placeLines(): void
}

export function textFigure<Base extends FigureClass>(Shape: Base): FigureOf<Base, TextFigure> {
  abstract class Text extends withGeometry(Shape, { X: 'x', Y: 'y' }) {
    declare _text: string
    declare _look: TextLook
    declare _angle: number | undefined
    declare _rotatePoint: { cx: number; cy: number } | undefined

    override _Init(text: any, x: any, y?: any, id?: any): void {
      super._Init(id, 'text')
      this._look = {}
      this.setTextString(text)
      this.setX(x)
      this.setY(y)
      this.setFill(black())
      this.setCursor('default')
    }

    getTextString(): string {
      return this._text
    }

    /** Scripts also pass numbers. */
    setTextString(text: string | number | undefined): void {
      this._text = String(text ?? '')
    }

    getText(): string {
      return this.getTextString()
    }

    setText(text: any): void {
      this.setTextString(text)
    }

    setFontSize(size: number): void {
      this._setLook('font-size', size)
    }

    alignStart(): void {
      this._setLook('text-anchor', 'start')
    }

    alignMiddle(): void {
      this._setLook('text-anchor', 'middle')
    }

    alignEnd(): void {
      this._setLook('text-anchor', 'end')
    }

    alignTop(): void {
      this._setLook('dominant-baseline', 'text-before-edge')
    }

    alignCenter(): void {
      this._setLook('dominant-baseline', 'middle')
    }

    alignBottom(): void {
      this._setLook('dominant-baseline', 'text-after-edge')
    }

    alignBaseline(): void {
      this._setLook('dominant-baseline', undefined)
    }

    /** Takes an angle in degrees, anticlockwise. With a negative one, the text is not rotated. */
    setAngle(degrees: number): void {
      const angle = degrees % 360
      this._angle = angle > 0 ? 360 - angle : undefined
    }

    setRotatePoint(cx: number, cy: number): void {
      this._rotatePoint = { cx, cy }
    }

    /** Properties missing from the style keep their values. */
    override setCSSStyle(style: KroCSSStyle | undefined): void {
      super.setCSSStyle(style)
      const color = style?.getStyle('color')
      if (color) this.setFill(new KroSolidFill(color))
      for (const name of FONT_STYLES) {
        const value = style?.getStyle(name)
        if (value) this._setLook(name, value)
      }
    }

    measureText(text: string): KroRectangle {
      const { width, ascent, descent } = KroTextSizes.placeLine(text, this._look)
      return new KroRectangle(0, 0, width, ascent + descent)
    }

    getTextBox(): KroRectangle {
      return KroTextSizes.boxOfLine(this._text, this._look, this.getX() || 0, this.getY() || 0)
    }

    _setLook(name: TextLookName, value: string | number | undefined): void {
      if (value === this._look[name]) return
      this._look[name] = value
      this._set(name, value)
    }
  }
  return Text as FigureClass as FigureOf<Base, TextFigure>
}

const FONT_STYLES = ['font-family', 'font-size', 'font-style', 'font-weight', 'text-decoration'] as const

/** Returns the default fill of texts. It is created on demand, since modules may load in any order. */
function black(): KroSolidFill {
  if (!blackFill) {
    blackFill = new KroSolidFill('rgb(0,0,0)', 1)
    blackFill.__lock()
  }
  return blackFill
}
let blackFill: KroSolidFill | undefined

/** Extends the text class of a back end. */
export function textAreaFigure<Base extends abstract new () => Figure & TextFigure>(
  Text: Base,
): FigureOf<Base, TextAreaFigure> {
  abstract class TextArea extends (Text as abstract new () => Figure & TextFigure) {
    declare _leading: number
    /** Whether the text was created without a position. Only then does its style align it. */
    declare _isAlignedByStyle: boolean
    declare _lines: TextLine[]

    override _Init(x: any, y: any, id?: any): void {
      this._lines = []
      this._leading = 0
      this._isAlignedByStyle = x === undefined && y === undefined
      super._Init('', x ?? 0, y ?? 0, id)
    }

    getLeading(): number {
      return this._leading
    }

    setLeading(leading: number): void {
      this._leading = leading
      this._placeLines()
    }

    override getTextString(): string {
      return this._lines.length ? this._lines.map(({ text }) => text).join('') : super.getTextString()
    }

    /** A line without a box is given the size of the largest one. */
    override setText(text: string | string[] | undefined, bounds: KroRectangle[] = []): void {
      const texts = [text ?? ''].flat()
      if (texts.length < 2) {
        this._lines = []
        this.setTextString(texts[0])
        return
      }
      const area = this._obj as KroTextArea
      const largest = new KroRectangle(0, 0, area._getMaxTextWidth(), area._getMaxTextHeight())
      this._lines = texts.map((line, i) => ({ text: line, box: bounds[i] ?? largest, x: 0, y: 0 }))
      this._placeLines()
    }

    override setX(x: number): void {
      super.setX(x)
      this._placeLines()
    }

    override setY(y: number): void {
      super.setY(y)
      this._placeLines()
    }

    override getTextBox(): KroRectangle {
      if (this._lines.length === 0) return super.getTextBox()
      return this._lines
        .map(({ text, x, y }) => KroTextSizes.boxOfLine(text, this._look, x, y))
        .reduce((box, line) => box.getUnion(line))
    }

    /** Centred and right-aligned lines are aligned to the widest one. */
    _placeLines(): void {
      const width = (this._obj as KroTextArea | undefined)?._getMaxTextWidth() ?? 0
      const share = this._getShareOfSpace()
      let y = this.getY()
      for (const line of this._lines) {
        line.x = this.getX() + (width - line.box.w) * share
        line.y = y
        y += line.box.h + this._leading
      }
    }

    /** Returns the share of a line's free space that lies to the left of it, from 0 to 1. */
    _getShareOfSpace(): number {
      if (!this._isAlignedByStyle) return 0
      const align = this.getCSSStyle()?.getStyle('text-align') ?? ''
      const initial = KroStyleUtils.isLocaleR2L() ? 1 : 0
      return SHARES.get(align) ?? initial
    }
  }
  return TextArea as FigureClass as FigureOf<Base, TextAreaFigure>
}

const SHARES = new Map([
  ['left', 0],
  ['center', 0.5],
  ['right', 1],
])
