import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import type { PlatformParser } from '../display/factory.ts'

/** Parses XML with the parser of the context's back end. */
export class KroXmlParser extends KroObj {
  declare _impl: PlatformParser | undefined

  constructor(context?: KroContext) {
    super()
    if (new.target === KroXmlParser) this.Init(context)
  }

  Init(context?: KroContext): void {
    this._impl ??= context?.getImplFactory().newParser()
  }

  /** Returns the root element, or undefined if the text is malformed. */
  parse(xml: string): KroXmlNode | undefined {
    return this._impl?.parse(xml)
  }
}
KroObj.createSubclass(KroXmlParser, KroObj, 'KroXmlParser')

export class KroDomXmlParser extends KroObj {
  parse(xml: string): KroDomXmlNode | undefined {
    const parsed = new DOMParser().parseFromString(xml, 'text/xml')
    // The browser reports an error as an element within the part that it could read.
    const [error] = parsed.getElementsByTagNameNS('http://www.w3.org/1999/xhtml', 'parsererror')
    if (!error) return new KroDomXmlNode(parsed.documentElement)
    console.error(`Malformed XML: ${error.textContent}`)
    return undefined
  }
}
KroObj.createSubclass(KroDomXmlParser, KroObj, 'KroDomXmlParser')

export interface XmlAttribute {
  name: string
  value: string
}

/** A read-only view of one node of a document. This base class is always empty. */
export class KroXmlNode extends KroObj {
  getAttribute(_name: string): string | undefined {
    return undefined
  }

  /** Returns the children that are elements. */
  getChildNodes(): KroXmlNode[] {
    return []
  }

  getChild(index: number): KroXmlNode | undefined {
    return this.getChildNodes()[index]
  }

  getFirstChild(): KroXmlNode | undefined {
    return this.getChild(0)
  }

  getName(): string | undefined {
    return undefined
  }

  /** Returns the attributes that are not empty. */
  getAttributes(): XmlAttribute[] | undefined {
    return undefined
  }

  /** Returns all children, including texts and comments. */
  getAllChildNodes(): KroXmlNode[] {
    return []
  }

  getNodeValue(): string | undefined {
    return undefined
  }

  getTextContent(): string | undefined {
    return undefined
  }

  /** Searches at every depth, in document order. */
  getElementsByTagName(_name: string): KroXmlNode[] | undefined {
    return undefined
  }

  /** Whether another node has the same content. */
  equals(other: KroXmlNode): boolean {
    return other === this
  }
}
KroObj.createSubclass(KroXmlNode, KroObj, 'KroXmlNode')

export class KroDomXmlNode extends KroXmlNode {
  declare _node: Node

  constructor(node?: Node) {
    super()
    if (new.target === KroDomXmlNode) this.Init(node)
  }

  Init(node?: any): void {
    this._node = node
  }

  override getAttribute(name: string): string | undefined {
    return this._element()?.getAttribute(name) ?? undefined
  }

  override getChildNodes(): KroXmlNode[] {
    return wrap(this._element()?.children)
  }

  override getName(): string {
    return this._node.nodeName
  }

  override getAttributes(): XmlAttribute[] {
    const attributes = [...(this._element()?.attributes ?? [])]
    return attributes.filter(({ value }) => value).map(({ name, value }) => ({ name, value }))
  }

  override getAllChildNodes(): KroXmlNode[] {
    return wrap(this._node.childNodes)
  }

  override getNodeValue(): string | undefined {
    return this._node.nodeValue ?? undefined
  }

  override getTextContent(): string {
    return this._node.textContent ?? ''
  }

  override getElementsByTagName(name: string): KroXmlNode[] {
    return wrap(this._element()?.getElementsByTagName(name))
  }

  override equals(other: KroXmlNode): boolean {
    return other instanceof KroDomXmlNode && this._node.isEqualNode(other._node)
  }

  _element(): Element | undefined {
    return this._node instanceof Element ? this._node : undefined
  }

  /** Removes everything inside an element of the page. */
  static _removeTextNodes(element: Element): void {
    element.replaceChildren()
  }
}
KroObj.createSubclass(KroDomXmlNode, KroXmlNode, 'KroDomXmlNode')

function wrap(nodes: Iterable<Node> | undefined): KroXmlNode[] {
  return Array.from(nodes ?? [], node => new KroDomXmlNode(node))
}
