import type { KroXmlNode, XmlAttribute } from '../../browser/xml.ts'
import { KroObj } from '../../core/obj.ts'

/**
 * Properties by name, such as the attributes of an XML element. The getters return the fallback for a value that is
 * missing, empty, 0 or `false`.
 */
export class KroPropMap extends KroObj {
  /** A placeholder: #{name}. */
  static readonly REGEXP = /#\{([^}]*)\}/g

  declare _props: Map<string, unknown>

  constructor() {
    super()
    if (new.target === KroPropMap) this.Init()
  }

  Init(): void {
    this._props = new Map()
  }

  getProperty(name: string): unknown {
    return this._props.get(name)
  }

  setProperty(name: string, value: unknown): void {
    this._props.set(name, value)
  }

  getStringProp(name: string, fallback?: string): string | undefined {
    return (this.getProperty(name) as string) || fallback
  }

  getBooleanProp(name: string, fallback?: boolean): boolean | undefined {
    const value = this.getProperty(name)
    return value ? value === 'true' : fallback
  }

  getIntegerProp(name: string, fallback?: number): number | undefined {
    // biome-ignore lint/correctness/useParseIntRadix: hexadecimal numbers are read too
    return Number.parseInt(this.getProperty(name) as string) || fallback
  }

  getFloatProp(name: string, fallback?: number): number | undefined {
    return Number.parseFloat(this.getProperty(name) as string) || fallback
  }

  getId(): string | undefined {
    return this.getProperty('id') as string | undefined
  }

  setId(id: string): void {
    this.setProperty('id', id)
  }

  setProperties(attributes: XmlAttribute[] = []): void {
    for (const { name, value } of attributes) {
      if (name && value != null) this.setProperty(name, value)
    }
  }

  /** Returns a copy with the placeholders filled in. A placeholder without a value is kept. */
  stamp(values?: ReadonlyMap<string, unknown>): this {
    const copy = new (this.constructor as new () => this)()
    for (const [name, value] of this._props) {
      const isText = typeof value === 'string'
      copy.setProperty(name, isText ? value.replace(KroPropMap.REGEXP, fill) : value)
    }
    return copy

    function fill(placeholder: string, name: string): string {
      return String(values?.get(name) ?? placeholder)
    }
  }

  /** Returns the attributes of an element, for use with `stamp`. */
  static toELContext(node: KroXmlNode): Map<string, string> {
    return new Map(node.getAttributes()?.map(({ name, value }) => [name, value]))
  }
}
KroObj.createSubclass(KroPropMap, KroObj, 'KroPropMap')
