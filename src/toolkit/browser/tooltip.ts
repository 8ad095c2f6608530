import { KroObj } from '../core/obj.ts'

/** Shows texts over the page. Positions are page coordinates. */
export class KroTooltipManager extends KroObj {
  showDatatip(_x: number, _y: number, _text: string, _borderColor?: string): void {}

  /** With `trackMouse` a tooltip that is shown already follows later calls at once. */
  showTooltip(
    _x: number,
    _y: number,
    _text: string | undefined,
    _obj?: unknown,
    _trackMouse?: boolean,
    _borderColor?: string,
  ): void {}

  hideTooltip(): void {}
}
KroObj.createSubclass(KroTooltipManager, KroObj, 'KroTooltipManager')
