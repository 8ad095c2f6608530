import { KroObj, KroRectangle, KroStyleUtils, type KroTextArea, type PlatformTextArea } from '#toolkit'
import { type AttributeValue, setAttribute, setAttributes } from './elements.ts'
import { KroSvgText } from './text.ts'

interface Line {
  elem: SVGTextElement
  box: KroRectangle
}

/**
 * A single line is the text element itself. For several, copies of it stand one under another in the group of the
 * text, and it stays out of the page.
 */
export class KroSvgTextArea extends KroSvgText implements PlatformTextArea {
  declare _leading: number
  /** A text made without a position is aligned by its style. */
  declare _isAlignedByStyle: boolean
  declare _lines: Line[]

  constructor(x?: number, y?: number, id?: string) {
    super()
    if (new.target === KroSvgTextArea) this._Init(x, y, id)
  }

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
    return this._lines.length
      ? this._lines.map(({ elem }) => elem.textContent).join('')
      : super.getTextString()
  }

  override setTextString(text: string | undefined): void {
    this._removeLines()
    super.setTextString(text)
  }

  /** A line without a box is as large as the largest one. */
  override setText(text: string | string[] | undefined, bounds: KroRectangle[] = []): void {
    const texts = [text ?? ''].flat()
    if (texts.length < 2) {
      this.setTextString(texts[0])
      return
    }
    for (const { elem } of this._lines) elem.remove()
    this.CreateChildGroupElem()
    this._elem.remove()
    const area = this._obj as KroTextArea
    const largest = new KroRectangle(0, 0, area._getMaxTextWidth(), area._getMaxTextHeight())
    this._lines = texts.map((line, i) => {
      const elem = this._elem.cloneNode() as SVGTextElement
      elem.removeAttribute('id')
      elem.textContent = line
      return { elem, box: bounds[i] ?? largest }
    })
    this._childGroupElem!.prepend(...this._lines.map(({ elem }) => elem))
    this._placeLines()
  }

  override getTextBox(): KroRectangle {
    if (this._lines.length === 0) return super.getTextBox()
    return this._lines.map(({ elem }) => this._boxOfLine(elem)).reduce((box, line) => box.getUnion(line))
  }

  override setX(x: number): void {
    super.setX(x)
    this._placeLines()
  }

  override setY(y: number): void {
    super.setY(y)
    this._placeLines()
  }

  override _set(name: string, value: AttributeValue): void {
    super._set(name, value)
    for (const { elem } of this._lines) setAttribute(elem, name, value)
  }

  override _removeChildGroupElem(): void {
    if (this._lines.length === 0) super._removeChildGroupElem()
  }

  _removeLines(): void {
    if (this._lines.length === 0) return
    for (const { elem } of this._lines) elem.remove()
    this._lines = []
    this._childGroupElem!.prepend(this._elem)
    if (this._obj.getNumChildren() === 0) this._removeChildGroupElem()
  }

  /** Lines that end or have their middle together do so at the widest one. */
  _placeLines(): void {
    if (this._lines.length === 0) return
    const width = (this._obj as KroTextArea)._getMaxTextWidth()
    const share = this._getShareOfSpace()
    let y = this.getY()
    for (const { elem, box } of this._lines) {
      setAttributes(elem, { x: this.getX() + (width - box.w) * share, y })
      y += box.h + this._leading
    }
  }

  /** How much of the free space of a line lies before it. */
  _getShareOfSpace(): number {
    if (!this._isAlignedByStyle) return 0
    const align = this.getCSSStyle()?.getStyle('text-align') ?? ''
    const initial = KroStyleUtils.isLocaleR2L() ? 1 : 0
    return SHARES.get(align) ?? initial
  }
}
KroObj.createSubclass(KroSvgTextArea, KroSvgText, 'KroSvgTextArea')

const SHARES = new Map([
  ['left', 0],
  ['center', 0.5],
  ['right', 1],
])
