import { type KroDisplayable, KroObj, KroSimpleObjPeer, type LogicalObject } from '#toolkit'
import type { KroLegend } from './legend.ts'
import type { LegendItem } from './options.ts'

/** What the marker and the text of an item stand for: its category. */
export class KroLegendObjPeer extends KroObj implements LogicalObject {
  declare _legend: KroLegend
  declare _displayables: KroDisplayable[]
  /** In the legend's own copy of the data. */
  declare _item: LegendItem
  declare _tooltip: string | undefined

  constructor(legend?: KroLegend, displayables?: KroDisplayable[], item?: LegendItem, tooltip?: string) {
    super()
    if (new.target === KroLegendObjPeer) this.Init(legend!, displayables!, item!, tooltip)
  }

  Init(legend: KroLegend, displayables: KroDisplayable[], item: LegendItem, tooltip?: string): void {
    this._legend = legend
    this._displayables = displayables
    this._item = item
    this._tooltip = tooltip
  }

  /** An item without an id has its tip alone, which the legend need not know of. */
  static associate(
    displayables: KroDisplayable[] | undefined,
    legend: KroLegend,
    item: LegendItem | undefined,
    tooltip?: string,
  ): LogicalObject | null {
    if (!displayables || !item) return null
    const obj = item.id
      ? new KroLegendObjPeer(legend, displayables, item, tooltip)
      : new KroSimpleObjPeer(tooltip)
    if (obj instanceof KroLegendObjPeer) legend.__registerObject(obj)
    for (const displayable of displayables) legend.__getEventManager().associate(displayable, obj)
    return obj
  }

  getData(): LegendItem {
    return this._item
  }

  getColor(): string | undefined {
    return this._item.color ?? undefined
  }

  getDisplayables(): KroDisplayable[] {
    return this._displayables
  }

  getCategories(): unknown[] {
    return [this._item.id]
  }

  getTooltip(): string | undefined {
    return this._tooltip
  }
}
KroObj.createSubclass(KroLegendObjPeer, KroObj, 'KroLegendObjPeer')
