import {
  type Baseline,
  boxOfText,
  type KroCSSStyle,
  KroObj,
  KroObjDimUtils,
  type KroRectangle,
  KroStyleUtils,
  measureText,
  type PlatformText,
  type TextFont,
} from '#toolkit'
import { cssColor } from './elements.ts'
import { KroSvgShape } from './shape.ts'

export class KroSvgText extends KroSvgShape implements PlatformText {
  declare _x: number
  declare _y: number
  /** In degrees, clockwise as SVG counts them; undefined when the text does not turn. */
  declare _angle: number | undefined
  declare _rotatePoint: { cx: number; cy: number } | undefined

  constructor(text?: string, x?: number, y?: number, id?: string) {
    super()
    if (new.target === KroSvgText) this._Init(text, x, y, id)
  }

  override _Init(text: any, x: any, y?: any, id?: any): void {
    super._Init(id, 'text')
    this._elem.textContent = text ?? ''
    this.setX(x)
    this.setY(y)
    this._write('font-family', 'tahoma, sans-serif')
    this._write('fill', 'rgb(0,0,0)')
    this.setCursor('default')
    if (KroStyleUtils.isLocaleR2L()) this._write('unicode-bidi', 'embed')
  }

  getTextString(): string {
    return this._elem.textContent ?? ''
  }

  setTextString(text: string | undefined): void {
    this._elem.textContent = text ?? ''
  }

  getText(): string {
    return this.getTextString()
  }

  setText(text: any): void {
    this.setTextString(text)
  }

  getX(): number {
    return this._x
  }

  setX(x: number): void {
    if (x === this._x) return
    this._x = x
    this._write('x', x)
  }

  getY(): number {
    return this._y
  }

  setY(y: number): void {
    if (y === this._y) return
    this._y = y
    this._write('y', y)
  }

  setFontSize(size: number): void {
    this._write('font-size', size)
  }

  alignStart(): void {
    this._write('text-anchor', 'start')
  }

  alignMiddle(): void {
    this._write('text-anchor', 'middle')
  }

  alignEnd(): void {
    this._write('text-anchor', 'end')
  }

  alignTop(): void {
    this._write('dominant-baseline', 'text-before-edge')
  }

  alignCenter(): void {
    this._write('dominant-baseline', 'middle')
  }

  alignBottom(): void {
    this._write('dominant-baseline', 'text-after-edge')
  }

  alignBaseline(): void {
    this._write('dominant-baseline', undefined)
  }

  /** A negative angle turns nothing. */
  setAngle(degrees: number): void {
    const angle = degrees % 360
    this._angle = angle > 0 ? 360 - angle : undefined
    this._writeTransform()
  }

  setRotatePoint(cx: number, cy: number): void {
    this._rotatePoint = { cx, cy }
    this._writeTransform()
  }

  measureText(text: string): KroRectangle {
    return measureText(text, this._getFont())
  }

  override getDimensions(): KroRectangle | undefined {
    return KroObjDimUtils.getDimensions(this)
  }

  /** The box of the text without its children. */
  getTextBox(): KroRectangle {
    return this._boxOfLine(this._elem)
  }

  _boxOfLine(elem: SVGElement): KroRectangle {
    return boxOfText(elem.textContent ?? '', this._getFont(), {
      x: Number(elem.getAttribute('x')),
      y: Number(elem.getAttribute('y')),
      shareLeft: shareLeftOf(elem.getAttribute('text-anchor')),
      baseline: BASELINES.get(elem.getAttribute('dominant-baseline')) ?? 'alphabetic',
    })
  }

  _getFont(): TextFont {
    const read = (name: string) => this._elem.getAttribute(name) ?? undefined
    return {
      family: read('font-family'),
      size: read('font-size'),
      style: read('font-style'),
      weight: read('font-weight'),
    }
  }

  /** The text turns within its matrix. */
  override _getTransform(): string | undefined {
    const matrix = super._getTransform()
    if (!this._angle || !this._rotatePoint) return matrix
    const { cx, cy } = this._rotatePoint
    return `${matrix ? `${matrix} ` : ''}rotate(${this._angle} ${cx},${cy})`
  }

  /** What the style leaves out stays as it was. */
  override setCSSStyle(style: KroCSSStyle | undefined): void {
    super.setCSSStyle(style)
    const color = style?.getStyle('color')
    if (color) this._write('fill', cssColor(color))
    for (const name of FONT_STYLES) {
      const value = style?.getStyle(name)
      if (value) this._write(name, value)
    }
  }
}
KroObj.createSubclass(KroSvgText, KroSvgShape, 'KroSvgText')

const BASELINES = new Map<string | null, Baseline>([
  ['text-before-edge', 'top'],
  ['middle', 'middle'],
  ['text-after-edge', 'bottom'],
])

/** A text that runs from right to left starts at its right edge. */
function shareLeftOf(anchor: string | null): number {
  if (anchor === 'middle') return 0.5
  return (anchor === 'end') === KroStyleUtils.isLocaleR2L() ? 0 : 1
}

const FONT_STYLES = ['font-family', 'font-size', 'font-style', 'font-weight', 'text-decoration']
