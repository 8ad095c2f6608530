import { KroObj, type KroRectangle, type KroXmlNode, KroXmlParser } from '#toolkit'
import { type Attributes, type AttributeValue, measureElement, setAttributes } from './elements.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'
import { followLetters, KroSvgText } from './text.ts'

/** The position of a node in the markup. `level` is the number of lists around it. */
interface Place {
  level: number
  /** Whether the next item is the first of an outermost list. */
  isFirstItem: boolean
  isInItem: boolean
}

/**
 * Draws a small markup language: "b", "i", "br", "p", and lists, whose items are never numbered. Of other elements only
 * the content is shown. Each element becomes a "tspan".
 */
export class KroSvgTextFormatted extends KroSvgText {
  static readonly BOLD = 'b'
  static readonly ITALIC = 'i'
  static readonly BREAK = 'br'
  static readonly PARAGRAPH = 'p'
  static readonly ORDERED_LIST = 'ol'
  static readonly UNORDERED_LIST = 'ul'
  static readonly LIST_ITEM = 'li'

  /** Whether there already is text. The first paragraph or item has no space above it. */
  declare _hasText: boolean

  constructor(x?: number, y?: number, id?: string) {
    super()
    if (new.target === KroSvgTextFormatted) this._Init(x, y, id)
  }

  override _Init(x: any, y: any, id?: any): void {
    this._hasText = false
    super._Init('', x, y, id)
  }

  /** Text that is not valid markup is shown as it is. */
  override setText(markup = ''): void {
    const root = new KroXmlParser(this._obj.getContext()).parse(`<root>${markup}</root>`)
    this.setTextString(root ? '' : markup)
    this._hasText = false
    if (root) this._append(root, this._elem, { level: 0, isFirstItem: false, isInItem: false })
    followLetters(this._elem)
  }

  /** The text without its markup. */
  override getTextString(): string {
    return this._elem.textContent!
  }

  /** Only the browser knows how the markup is laid out. */
  override getTextBox(): KroRectangle {
    return measureElement(this._elem) ?? super.getTextBox()
  }

  override _set(name: string, value: AttributeValue): void {
    super._set(name, value)
    if (!ALIGNMENT.includes(name)) return
    for (const span of this._elem.querySelectorAll('tspan')) setAttributes(span, { [name]: value })
  }

  _append(node: KroXmlNode, parent: SVGElement, place: Place): void {
    let container = parent
    let isAfterParagraph = false
    for (const child of node.getAllChildNodes()) {
      const name = child.getName()!
      const isList = LISTS.includes(name)
      if (isAfterParagraph && !isList && name !== KroSvgTextFormatted.PARAGRAPH) {
        container = this._appendSpan(container, KroSvgTextFormatted.PARAGRAPH, place)
      }
      isAfterParagraph = false

      if (name === '#text') {
        container.append((place.isInItem ? '- ' : '') + child.getNodeValue())
        this._hasText = true
        continue
      }
      const span = this._appendSpan(container, name, place)
      this._append(child, span, {
        level: place.level + (isList ? 1 : 0),
        isFirstItem: isList && place.level === 0,
        isInItem: name === KroSvgTextFormatted.LIST_ITEM,
      })
      if (name === KroSvgTextFormatted.BREAK) container = span
      else if (name === KroSvgTextFormatted.LIST_ITEM) place.isFirstItem = false
      else isAfterParagraph = name === KroSvgTextFormatted.PARAGRAPH || (isList && place.level === 0)
    }
  }

  _appendSpan(container: SVGElement, name: string, place: Place): SVGTSpanElement {
    const span = KroSvgShapeUtils.createElement('tspan')
    // Not all browsers inherit these.
    for (const attribute of ALIGNMENT) {
      setAttributes(span, { [attribute]: this._elem.getAttribute(attribute) })
    }
    setAttributes(span, this._layoutOf(name, place))
    container.append(span)
    return span
  }

  _layoutOf(name: string, { level, isFirstItem }: Place): Attributes {
    const hadText = this._hasText
    switch (name) {
      case KroSvgTextFormatted.BOLD:
        return { 'font-weight': 'bold' }
      case KroSvgTextFormatted.ITALIC:
        return { 'font-style': 'italic' }
      case KroSvgTextFormatted.BREAK:
        return { x: 0, dy: '1em' }
      case KroSvgTextFormatted.PARAGRAPH:
        this._hasText = true
        return hadText ? { x: 0, dy: '2em' } : {}
      case KroSvgTextFormatted.LIST_ITEM:
        this._hasText = true
        return { x: `${level}em`, dy: hadText ? (isFirstItem ? '2em' : '1em') : undefined }
    }
    return {}
  }
}
KroObj.createSubclass(KroSvgTextFormatted, KroSvgText, 'KroSvgTextFormatted')

const LISTS: string[] = [KroSvgTextFormatted.ORDERED_LIST, KroSvgTextFormatted.UNORDERED_LIST]
const ALIGNMENT = ['dominant-baseline', 'text-anchor']
