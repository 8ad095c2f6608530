import {
  KroFigures,
  KroObj,
  KroRectangle,
  KroTextSizes,
  KroXmlParser,
  type PlacedLine,
  type TextLine,
} from '#toolkit'
import { turnAbout } from './outlines.ts'
import { KroCanvasShape } from './shape.ts'

type Line = Pick<TextLine, 'text' | 'x' | 'y'>

export class KroCanvasText extends KroFigures.text(KroCanvasShape) {
  declare _halo: { color: string; width: number } | undefined

  constructor(text?: string, x?: number, y?: number, id?: string) {
    super()
    if (new.target === KroCanvasText) this._Init(text, x, y, id)
  }

  /** Applies the rotation of the text after its matrix. */
  override RenderSelf(surface: CanvasRenderingContext2D): void {
    surface.save()
    if (this._angle && this._rotatePoint) {
      turnAbout(surface, this._angle, this._rotatePoint.cx, this._rotatePoint.cy)
    }
    surface.font = KroTextSizes.cssFont(this._look)
    surface.textAlign = 'left'
    surface.textBaseline = 'alphabetic'
    super.RenderSelf(surface)
    surface.restore()
  }

  override _setHalo(color: string, width: number): void {
    this._halo = { color, width }
  }

  override _fillFigure(surface: CanvasRenderingContext2D): void {
    if (this._halo) {
      surface.strokeStyle = this._halo.color
      surface.lineWidth = 2 * this._halo.width
      surface.lineJoin = 'round'
      this._strokeFigure(surface)
    }
    const isUnderlined = `${this._look['text-decoration']}`.includes('underline')
    this._paintLines(surface, (text, { x, baseline, width, descent }) => {
      surface.fillText(text, x, baseline)
      if (isUnderlined) surface.fillRect(x, Math.round(baseline + descent / 3), width, Math.ceil(descent / 4))
    })
  }

  override _strokeFigure(surface: CanvasRenderingContext2D): void {
    this._paintLines(surface, (text, { x, baseline }) => surface.strokeText(text, x, baseline))
  }

  _paintLines(surface: CanvasRenderingContext2D, paint: (text: string, place: PlacedLine) => void): void {
    for (const { text, x, y } of this._getLines()) {
      surface.direction = KroTextSizes.directionOf(text)
      paint(KroTextSizes.shownText(text), KroTextSizes.placeLine(text, this._look, x, y))
    }
  }

  _getLines(): Line[] {
    return [{ text: this._text, x: this.getX(), y: this.getY() }]
  }
}
KroObj.createSubclass(KroCanvasText, KroCanvasShape, 'KroCanvasText')

/** For page scripts that draw on a canvas directly. */
export const KroCanvasTextUtils = {
  /** Returns the size of the text before it is rotated, so the angle and the centre of rotation are ignored. */
  measureText(
    text: string,
    _angle?: number,
    _cx?: number,
    _cy?: number,
    family?: string,
    size?: string | number,
    style?: string,
    weight?: string | number,
  ): KroRectangle {
    const look = { 'font-family': family, 'font-size': size, 'font-style': style, 'font-weight': weight }
    const { width, ascent, descent } = KroTextSizes.placeLine(text, look)
    return new KroRectangle(0, 0, width, ascent + descent)
  },
}
KroObj.createSubclass(KroCanvasTextUtils, KroObj, 'KroCanvasTextUtils')

export class KroCanvasTextArea extends KroFigures.textArea(KroCanvasText) {
  constructor(x?: number, y?: number, id?: string) {
    super()
    if (new.target === KroCanvasTextArea) this._Init(x, y, id)
  }

  override _getLines(): Line[] {
    return this._lines.length ? this._lines : super._getLines()
  }
}
KroObj.createSubclass(KroCanvasTextArea, KroCanvasText, 'KroCanvasTextArea')

/** Shows the text of its markup in one line, with spaces for line breaks. Invalid markup is shown as it is. */
export class KroCanvasTextFormatted extends KroCanvasText {
  constructor(x?: number, y?: number, id?: string) {
    super()
    if (new.target === KroCanvasTextFormatted) this._Init('', x, y, id)
  }

  override setText(markup = ''): void {
    // All tags except "b" and "i" start a new line.
    const separated = markup.replace(/<(?!\/?[bi]>)/g, ' <')
    const root = new KroXmlParser(this._getContext()).parse(`<root>${separated}</root>`)
    this.setTextString(root?.getTextContent() ?? markup)
  }
}
KroObj.createSubclass(KroCanvasTextFormatted, KroCanvasText, 'KroCanvasTextFormatted')
