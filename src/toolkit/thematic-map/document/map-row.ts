import { KroPoint, type KroXmlNode } from '#toolkit'
import { readNumber } from './settings.ts'

type Kind = 'area' | 'marker' | 'image'

const KINDS = new Map<string | undefined, Kind>([
  ['colorStyles', 'area'],
  ['graduatedSymbol', 'marker'],
  ['image', 'image'],
])

/** What cannot be changed once a shape has been created. */
const LASTING = ['source', 'sourceSelected', 'sourceHover', 'sourceHoverSelected']
const LASTING_LOOKS = ['shapeType', 'scaleX', 'scaleY', 'url'] as const

const LOOKS = [
  ...LASTING_LOOKS,
  'inlineStyle',
  'label',
  'labelDisplay',
  'labelStyle',
  'labelPosition',
  'shortDesc',
  'destination',
] as const
type LookName = (typeof LOOKS)[number]

/** The style element that rows of one kind share. The names of their look attributes begin with its id. */
interface RowStyle {
  element: KroXmlNode
  kind: Kind
  names: Record<LookName, string>
}

function readStyle(element: KroXmlNode): RowStyle | undefined {
  const kind = KINDS.get(element.getName())
  const id = element.getAttribute('id')
  const names = Object.fromEntries(LOOKS.map(name => [name, `${id}_${name}`])) as Record<LookName, string>
  return kind && { element, kind, names }
}

/** One row of a data layer in a document. */
export class MapRow {
  readonly rowKey: string | undefined
  /** The area or city that the row refers to. */
  readonly areaId: string | undefined
  readonly isSelected: boolean
  readonly isDrilled: boolean
  readonly #node: KroXmlNode
  readonly #style: RowStyle

  private constructor(node: KroXmlNode, style: RowStyle) {
    this.rowKey = node.getAttribute('rowKey')
    this.areaId = node.getAttribute('id')
    this.isSelected = node.getAttribute('selected') === 'true'
    this.isDrilled = node.getAttribute('drilled') === 'true'
    this.#node = node
    this.#style = style
  }

  /** Returns the rows of a layer that have a style. */
  static readAll(layer: KroXmlNode): MapRow[] {
    const [styles] = layer.getElementsByTagName('styles') ?? []
    const byId = new Map(styles?.getChildNodes().map(style => [style.getAttribute('id'), readStyle(style)]))
    return (layer.getElementsByTagName('row') ?? []).flatMap(node => {
      const style = byId.get(node.getAttribute('styleId'))
      return style ? new MapRow(node, style) : []
    })
  }

  get kind(): Kind {
    return this.#style.kind
  }

  getStyleElement(): KroXmlNode {
    return this.#style.element
  }

  get(name: string): string | undefined {
    return this.#node.getAttribute(name)
  }

  /** Returns an attribute for the look of the row. */
  getLook(name: LookName): string | undefined {
    return this.#node.getAttribute(this.#style.names[name])
  }

  /** Returns the same id for the same item of two documents. The key of a row in a list is only its position. */
  getItemId(): string {
    return `${this.kind},${this.get('clientId') ?? this.rowKey}`
  }

  /** Returns the coordinates of a marker that is not at a known place. */
  getPoint(): KroPoint | undefined {
    const [x, y] = [readNumber(this.get('x')), readNumber(this.get('y'))]
    return x === undefined || y === undefined ? undefined : new KroPoint(x, y)
  }

  /** Items of two documents that have the same key can be drawn by the same shape. */
  getKey(): string {
    const parts = [this.getItemId(), this.areaId]
    if (this.kind !== 'area') {
      parts.push(String(!!this.getPoint()))
      parts.push(...LASTING.map(name => this.get(name)), ...LASTING_LOOKS.map(name => this.getLook(name)))
    }
    return parts.join()
  }

  isLike(other: MapRow): boolean {
    return this.#node.equals(other.#node)
  }
}
