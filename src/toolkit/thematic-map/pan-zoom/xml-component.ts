import { KroContainer, type KroContext, KroObj, KroRect, type KroXmlNode, KroXmlParser } from '#toolkit'
import { backgroundFill } from './background.ts'

/** The name of an element that may wrap the actual root. */
const WRAPPER = 'r'

/** A text, or the root element of a parsed one. */
type XmlDocument = string | KroXmlNode

/** A component whose content is defined by an XML document. */
export abstract class KroAbstractComponent extends KroContainer {
  static readonly LOAD_XML_INITIAL = 'initial'
  static readonly _DEFAULT_BACKGROUND_COLOR = '#7396C8'

  /** Behind everything else. */
  declare _backgroundPane: KroRect
  declare _backgroundColor: string | undefined
  declare _width: number
  declare _height: number

  override Init(context: KroContext): void {
    super.Init(context)
    this._backgroundPane = new KroRect(context, 0, 0, 0, 0)
    this.addChild(this._backgroundPane)
    this._width = 0
    this._height = 0
  }

  /** Without a document, the component renders its current content in the new size. */
  render(document: XmlDocument | undefined, width: number, height: number): void {
    this._width = width
    this._height = height
    this._backgroundPane.setWidth(width)
    this._backgroundPane.setHeight(height)
    this.loadXml(document)
    this.InitComponentInternal()
    this.RenderComponentInternal()
    this.getContext().queueRender()
  }

  loadXml(document: XmlDocument | undefined): void {
    if (!document) return
    const isText = typeof document === 'string'
    const root = isText ? new KroXmlParser(this.getContext()).parse(document) : document
    const content = root?.getName() === WRAPPER ? root.getFirstChild() : root
    if (content) this.LoadXmlInitial(KroAbstractComponent.LOAD_XML_INITIAL, content)
  }

  /** Reads the content of the document. */
  abstract LoadXmlInitial(eventType: string, root: KroXmlNode): void

  /** Prepares what `RenderComponentInternal` draws into. Overrides of either method call the base method first. */
  InitComponentInternal(): void {}

  RenderComponentInternal(): void {
    this.RenderBackground()
  }

  RenderBackground(): void {
    const color = this._backgroundColor ?? KroAbstractComponent._DEFAULT_BACKGROUND_COLOR
    this._backgroundPane.setFill(backgroundFill(color, this._width, this._height))
  }

  /** With "none", the background is transparent. */
  setBackgroundColor(color: string | undefined): void {
    this._backgroundColor = color
  }

  getBackgroundPane(): KroRect {
    return this._backgroundPane
  }

  GetWidth(): number {
    return this._width
  }

  GetHeight(): number {
    return this._height
  }
}
KroObj.createSubclass(KroAbstractComponent, KroContainer, 'KroAbstractComponent')
