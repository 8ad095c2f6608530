import { KroFigures, KroObj, KroObjDimUtils, type KroRectangle, KroStyleUtils, KroTextSizes } from '#toolkit'
import { setAttributes, updateAttribute } from './elements.ts'
import { KroSvgShape } from './shape.ts'

export function writeText(elem: SVGGraphicsElement, text: string): void {
  elem.textContent = text
  followLetters(elem)
}

/** Keeps punctuation in its place in a text whose direction differs from that of the page. */
export function followLetters(elem: SVGGraphicsElement): void {
  const text = elem.textContent!
  const isR2L = KroTextSizes.directionOf(text) === 'rtl'
  updateAttribute(elem, 'unicode-bidi', isR2L === KroStyleUtils.isLocaleR2L() ? undefined : 'plaintext')
}

export class KroSvgText extends KroFigures.text(KroSvgShape) {
  constructor(text?: string, x?: number, y?: number, id?: string) {
    super()
    if (new.target === KroSvgText) this._Init(text, x, y, id)
  }

  override setTextString(text: string | undefined): void {
    super.setTextString(text)
    writeText(this._elem, this._text)
  }

  override _setHalo(color: string, width: number): void {
    const line = { stroke: color, 'stroke-width': 2 * width, 'stroke-linejoin': 'round' }
    setAttributes(this._elem, { ...line, 'paint-order': 'stroke' })
  }

  override setAngle(degrees: number): void {
    super.setAngle(degrees)
    this._writeTransform()
  }

  override setRotatePoint(cx: number, cy: number): void {
    super.setRotatePoint(cx, cy)
    this._writeTransform()
  }

  /** The text is rotated before its matrix is applied. */
  override _getTransform(): string | undefined {
    const matrix = super._getTransform()
    if (!this._angle || !this._rotatePoint) return matrix
    const { cx, cy } = this._rotatePoint
    return `${matrix ? `${matrix} ` : ''}rotate(${this._angle} ${cx},${cy})`
  }

  /** Measures the text as it was laid out, even if it is not on the page. */
  override getDimensions(): KroRectangle {
    return KroObjDimUtils.getDimensions(this)
  }
}
KroObj.createSubclass(KroSvgText, KroSvgShape, 'KroSvgText')
