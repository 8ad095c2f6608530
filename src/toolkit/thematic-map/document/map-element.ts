import { KroObj, KroXmlNode } from '#toolkit'

/** An attribute whose value is missing, empty, 0 or false is left out. */
type Attributes = Record<string, string | number | boolean | null | undefined>

/** An element of a document that was created directly, not parsed from a text. */
export class MapElement extends KroXmlNode {
  readonly #name: string
  readonly #attributes: Attributes
  readonly #children: KroXmlNode[]

  constructor(name: string, attributes: Attributes = {}, children: KroXmlNode[] = []) {
    super()
    this.#name = name
    this.#attributes = attributes
    this.#children = children
  }

  override getName(): string {
    return this.#name
  }

  override getAttribute(name: string): string | undefined {
    const value = this.#attributes[name]
    return value ? String(value) : undefined
  }

  override getChildNodes(): KroXmlNode[] {
    return this.#children
  }

  override getElementsByTagName(name: string): KroXmlNode[] {
    const found: KroXmlNode[] = []
    for (const child of this.#children) {
      if (child.getName() === name) found.push(child)
      if (child.getChildNodes().length) found.push(...child.getElementsByTagName(name)!)
    }
    return found
  }

  override equals(other: KroXmlNode): boolean {
    return (
      other instanceof MapElement &&
      other.#name === this.#name &&
      hasAll(this.#attributes, other.#attributes) &&
      hasAll(other.#attributes, this.#attributes) &&
      other.#children.length === this.#children.length &&
      this.#children.every((child, at) => child.equals(other.#children[at]!))
    )
  }
}
KroObj.createSubclass(MapElement, KroXmlNode, 'MapElement')

function hasAll(attributes: Attributes, others: Attributes): boolean {
  for (const name in others) if ((attributes[name] || 0) !== (others[name] || 0)) return false
  return true
}
