import { KroBaseComponentEvent, KroObj } from '#toolkit'

/** Fired when the user opens areas of a map, or closes them again. */
export class KroMapDrillEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'drill'
  static readonly DRILL_UP = 0
  static readonly DRILL_DOWN = 1
  static readonly RESET = 2

  declare _drillType: number
  declare _disclosed: unknown[] | undefined

  constructor(drillType?: number) {
    super()
    if (new.target === KroMapDrillEvent) this.Init(drillType)
  }

  override Init(drillType?: any): void {
    super.Init(KroMapDrillEvent.TYPE)
    this._drillType = drillType
  }

  getDrillType(): number {
    return this._drillType
  }

  /** Returns the keys of the rows whose areas are open after the event. */
  getDisclosed(): unknown[] | undefined {
    return this._disclosed
  }

  setDisclosed(disclosed: unknown[]): void {
    this._disclosed = disclosed
  }
}
KroObj.createSubclass(KroMapDrillEvent, KroBaseComponentEvent, 'KroMapDrillEvent')
