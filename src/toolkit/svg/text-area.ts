import { KroFigures, KroObj } from '#toolkit'
import { setAttribute, setAttributes } from './elements.ts'
import { KroSvgText, writeText } from './text.ts'

/**
 * A single line is the text element itself. Several lines are copies of it in the group of the text, and the element
 * itself is removed from the page.
 */
export class KroSvgTextArea extends KroFigures.textArea(KroSvgText) {
  declare _lineElems: SVGTextElement[]

  constructor(x?: number, y?: number, id?: string) {
    super()
    if (new.target === KroSvgTextArea) this._Init(x, y, id)
  }

  override _Init(...args: any[]): void {
    this._lineElems = []
    super._Init(...args)
  }

  override _set(name: string, value: any): void {
    super._set(name, value)
    for (const elem of this._lineElems) setAttribute(elem, name, value)
  }

  override _removeChildGroupElem(): void {
    if (this._lineElems.length === 0) super._removeChildGroupElem()
  }

  override setTextString(text: string | undefined): void {
    super.setTextString(text)
    if (this._lineElems.length === 0) return
    for (const elem of this._lineElems) elem.remove()
    this._lineElems = []
    this._childGroupElem!.prepend(this._elem)
    if (this._obj.getNumChildren() === 0) this._removeChildGroupElem()
  }

  override _placeLines(): void {
    super._placeLines()
    if (this._lines.length !== this._lineElems.length) this._createLineElems()
    this._lines.forEach(({ text, x, y }, i) => {
      const elem = this._lineElems[i]!
      writeText(elem, text)
      setAttributes(elem, { x, y })
    })
  }

  _createLineElems(): void {
    for (const elem of this._lineElems) elem.remove()
    this.CreateChildGroupElem()
    this._elem.remove()
    this._lineElems = this._lines.map(() => {
      const elem = this._elem.cloneNode() as SVGTextElement
      elem.removeAttribute('id')
      return elem
    })
    this._childGroupElem!.prepend(...this._lineElems)
  }
}
KroObj.createSubclass(KroSvgTextArea, KroSvgText, 'KroSvgTextArea')
