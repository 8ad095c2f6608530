import { type KroDisplayable, KroObj, KroSimpleObjPeer, type LogicalObject } from '#toolkit'
import type { KroLegend } from './legend.ts'
import type { LegendItem } from './options.ts'

/** The logical object of a legend item, which stands for a category. */
export class KroLegendObjPeer extends KroObj implements LogicalObject {
  declare _legend: KroLegend
  declare _displayables: KroDisplayable[]
  /** The item in the legend's own copy of the data. */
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

  /** Creates the logical object for the marker and text of an item. An item without an id has only a tooltip. */
  static associate(
    displayables: KroDisplayable[],
    legend: KroLegend,
    item: LegendItem,
    tooltip?: string,
  ): LogicalObject {
    let obj: LogicalObject = new KroSimpleObjPeer(tooltip)
    // Zero is a valid id.
    if (item.id != null && item.id !== '') {
      const peer = new KroLegendObjPeer(legend, displayables, item, tooltip)
      legend.__registerObject(peer)
      obj = peer
    }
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
