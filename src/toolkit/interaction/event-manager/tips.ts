import type { ComponentCallback } from '../../browser/event-dispatcher.ts'
import { KroObj } from '../../core/obj.ts'
import type { KroContainer } from '../../display/container.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import type { KroPoint, KroRectangle } from '../../draw/values.ts'
import type { KroCustomTooltipManager } from '../../popups/custom-tooltip-manager.ts'
import type { KroMagnifyLens } from '../../popups/magnify-lens.ts'
import type { LogicalObject } from '../logical-object.ts'
import { EventManagerCore } from './core.ts'

/** What a tooltip is about, and its position on the page. */
type Tip = [target: KroDisplayable | undefined, obj: LogicalObject | undefined, pageX: number, pageY: number]

/** The visible tooltip and the component that owns it. The components of a drawing share one tooltip. */
const shownTips = new WeakMap<KroContext, { owner: TipDisplay; tip: Tip }>()

/** The tooltips of a component's objects, and the lens that magnifies small content. */
export abstract class TipDisplay extends EventManagerCore {
  declare TooltipsEnabled: boolean
  declare CustomTooltipManager: KroCustomTooltipManager
  declare _isMagnifyShown: boolean

  override Init(context: KroContext, callback?: ComponentCallback, callbackObj?: unknown): void {
    super.Init(context, callback, callbackObj)
    this.TooltipsEnabled = true
    this.CustomTooltipManager = context.getCustomTooltipManager()
    this._isMagnifyShown = false
  }

  setTooltipsEnabled(enabled: boolean): void {
    this.TooltipsEnabled = enabled
  }

  GetTooltipColor(obj: LogicalObject | undefined, _x?: number, _y?: number): string | undefined {
    return obj?.getDatatipColor?.()
  }

  hideTooltip(): void {
    this._context.getTooltipManager().hideTooltip()
    if (this._isMagnifyShown) this.CustomTooltipManager.hideTooltip()
    shownTips.delete(this._context)
    this.TooltipHidden()
  }

  /** Hides the tooltip, unless it belongs to another component. */
  _hideOwnTooltip(): void {
    if (shownTips.get(this._context)?.owner === this) this.hideTooltip()
  }

  /**
   * Called when the component has new data: updates its tooltip, or hides it if its shape has been removed. For a held
   * finger, `_followDrawing` then shows the tooltip of the new shape.
   */
  refreshTooltip(): void {
    const shown = shownTips.get(this._context)
    const target = shown?.tip[0]
    if (shown?.owner !== this || !target) return
    if (target.isOnStage()) this._processShowTooltip(...shown.tip)
    else this.hideTooltip()
  }

  /** Shows the object's tooltip at a position on the page. Returns whether there is one. */
  _processShowTooltip(...tip: Tip): boolean {
    const [target, obj, pageX, pageY] = tip
    const { x, y } = this._context.getPointerPosition({ pageX, pageY })
    const { text, isDatatip } = this._getTooltipInfo(target, obj, x, y)
    if (!text || !this.TooltipsEnabled) {
      this.hideTooltip()
      return false
    }
    const color = this.GetTooltipColor(obj, x, y)
    const manager = this._context.getTooltipManager()
    if (this._isMagnifyShown) this.CustomTooltipManager.showMagnifyDatatip(pageX, pageY, text, color)
    else if (isDatatip) manager.showDatatip(pageX, pageY, text, color)
    else manager.showTooltip(pageX, pageY, text, undefined, true, color)
    shownTips.set(this._context, { owner: this, tip })
    this.TooltipLaunched(text, color)
    return true
  }

  _getTooltipInfo(
    target: KroDisplayable | undefined,
    obj: LogicalObject | undefined,
    x: number,
    y: number,
  ): { text: string | undefined; isDatatip: boolean } {
    const datatip = obj?.getDatatip?.(target, x, y)
    return { text: datatip || obj?.getTooltip?.(target, x, y), isDatatip: !!datatip }
  }

  /** The position is relative to the stage. */
  IsTooltipShowable(obj: LogicalObject | undefined, pos: KroPoint): boolean {
    if (!obj) return true
    const region = this.GetTooltipsAllowedRegion(obj)
    return (!region || region.containsPoint(pos.x, pos.y)) && this.IsTooltipShowableInternal(obj, pos)
  }

  IsTooltipShowableInternal(_obj: LogicalObject, _pos: KroPoint): boolean {
    return true
  }

  GetTooltipsAllowedRegion(_obj: LogicalObject): KroRectangle | undefined {
    return undefined
  }

  TooltipLaunched(_text: string, _borderColor: string | undefined): void {}

  TooltipHidden(): void {}

  /**
   * Components that have a lens return true here, and override the next two methods to say where it appears and what it
   * magnifies.
   */
  IsMagnifyLensEnabled(): boolean {
    return false
  }

  GetMagnifyLensRegion(_pos: KroPoint, _obj: LogicalObject | undefined): KroRectangle | undefined {
    return undefined
  }

  GetMagnifyContent(_pos: KroPoint): KroContainer | undefined {
    return undefined
  }

  GetMagnifyLens(): KroMagnifyLens {
    return this.CustomTooltipManager.getMagnifyLens()
  }

  ProcessMagnifyStart(pos: KroPoint, obj: LogicalObject | undefined): void {
    if (!this.IsMagnifyLensEnabled()) return
    this.GetMagnifyLens().setDirty(true)
    this.ProcessMagnify(pos, obj)
  }

  /** The position is relative to the page. */
  ProcessMagnify(pos: KroPoint, obj: LogicalObject | undefined): void {
    if (!this.IsMagnifyLensEnabled()) return
    const stagePos = this._context.getPointerPosition({ pageX: pos.x, pageY: pos.y })
    if (!this.GetMagnifyLensRegion(stagePos, obj)) {
      this._hideMagnify()
      return
    }
    const lens = this.GetMagnifyLens()
    const content = lens.isDirty() ? this.GetMagnifyContent(pos) : undefined
    if (content) lens.updateMagnifyContent(content)
    lens.setDirty(false)
    lens.UpdatePosition(stagePos.x, stagePos.y)
    this.CustomTooltipManager.showMagnifyLens(pos.x, pos.y, lens)
    this._isMagnifyShown = true
  }

  _hideMagnify(): void {
    if (!this._isMagnifyShown) return
    this.CustomTooltipManager.hideMagnifyLens()
    this.CustomTooltipManager.hideTooltip()
    this._isMagnifyShown = false
  }
}
KroObj.createSubclass(TipDisplay, EventManagerCore, 'TipDisplay')
