import { KroFigures, KroObj, KroObjDimUtils, type KroRectangle, KroStyleUtils } from '#toolkit'
import { KroSvgShape } from './shape.ts'

export class KroSvgText extends KroFigures.text(KroSvgShape) {
  constructor(text?: string, x?: number, y?: number, id?: string) {
    super()
    if (new.target === KroSvgText) this._Init(text, x, y, id)
  }

  override _Init(...args: any[]): void {
    super._Init(...args)
    if (KroStyleUtils.isLocaleR2L()) this._set('unicode-bidi', 'embed')
  }

  override setTextString(text: string | undefined): void {
    super.setTextString(text)
    this._elem.textContent = this._text
  }

  override setAngle(degrees: number): void {
    super.setAngle(degrees)
    this._writeTransform()
  }

  override setRotatePoint(cx: number, cy: number): void {
    super.setRotatePoint(cx, cy)
    this._writeTransform()
  }

  /** The text turns within its matrix. */
  override _getTransform(): string | undefined {
    const matrix = super._getTransform()
    if (!this._angle || !this._rotatePoint) return matrix
    const { cx, cy } = this._rotatePoint
    return `${matrix ? `${matrix} ` : ''}rotate(${this._angle} ${cx},${cy})`
  }

  /** Without the page, as it was laid out. */
  override getDimensions(): KroRectangle {
    return KroObjDimUtils.getDimensions(this)
  }
}
KroObj.createSubclass(KroSvgText, KroSvgShape, 'KroSvgText')
