import { KroScheduler } from '../animation/scheduler.ts'
import type { KroJsExt } from '../browser/js-ext.ts'
import type { KroTooltipManager } from '../browser/tooltip.ts'
import { KroObj, lateClass } from '../core/obj.ts'
import { KroPoint } from '../draw/values.ts'
import type { KroTouchManager } from '../interaction/touch/touch-manager.ts'
import type { KroCustomTooltipManager } from '../popups/custom-tooltip-manager.ts'
import { KroStage } from './container.ts'
import type { KroImplFactory } from './factory.ts'

/** The page position of a browser event. */
export interface PagePoint {
  pageX: number
  pageY: number
}

/**
 * A drawing surface: its stage, its back end, and what its components share. Every display object and animation is
 * created with a context.
 */
export class KroContext extends KroObj {
  declare _implFactory: KroImplFactory
  declare _stage: KroStage
  /** The element that contains the drawing. */
  declare _root: Element
  declare _tooltipManagers: Map<string, KroTooltipManager>
  declare _customTooltipManagers: Map<string, KroCustomTooltipManager>
  declare _scheduler: KroScheduler | undefined
  /** The touch manager that last received a touch event. */
  declare _touchManager: KroTouchManager | undefined
  declare _jsExt: KroJsExt | undefined

  /** The last native event that the back end has wrapped, and its wrapper, which all listeners share. */
  declare _nativeEvent: Event | undefined
  declare _logicalEvent: unknown

  constructor(factory?: KroImplFactory, root?: Element, id?: string) {
    super()
    if (new.target === KroContext) this.Init(factory, root, id)
  }

  /** The stage's id is part of the keys of everything that is cached per context, so the default one is unique. */
  Init(factory?: any, root?: any, id?: string): void {
    this._implFactory = factory
    this._root = root
    this._tooltipManagers = new Map()
    this._customTooltipManagers = new Map()
    this._stage = new KroStage(this, root, `${id || `kro${++contextCount}`}_stage`)
  }

  getImplFactory(): KroImplFactory {
    return this._implFactory
  }

  getStage(): KroStage {
    return this._stage
  }

  /** Requests a re-render of the stage, for back ends that do not show changes immediately. */
  queueRender(): void {}

  /** Whether the back end can show animations. */
  supportsAnimation(): boolean {
    return true
  }

  getDocumentUtils(): ReturnType<KroImplFactory['getDocumentUtils']> {
    return this._implFactory.getDocumentUtils()
  }

  /** Converts a page position to one relative to the stage's top left corner. */
  getRelativePosition(pageX: number, pageY: number): KroPoint | undefined {
    return this.getDocumentUtils()?.getStageRelativePosition(this._stage, pageX, pageY)
  }

  /** Like `getRelativePosition`, for a mouse event or a touch. Falls back to the page position. */
  getPointerPosition({ pageX, pageY }: PagePoint): KroPoint {
    return this.getRelativePosition(pageX, pageY) ?? new KroPoint(pageX, pageY)
  }

  getStageAbsolutePosition(): KroPoint | undefined {
    return this.getDocumentUtils()?.getStageAbsolutePosition(this._stage)
  }

  getScheduler(): KroScheduler {
    this._scheduler ??= new KroScheduler(this)
    return this._scheduler
  }

  getTooltipManager(id?: string): KroTooltipManager {
    return getOrMake(this._tooltipManagers, (id || '_kroTooltip') + this._stage.getId(), key =>
      this._implFactory.newTooltipManager(key),
    )
  }

  /** Removes the tooltips, which are outside of the drawing. Called by the host before it removes the drawing. */
  destroy(): void {
    for (const manager of this._tooltipManagers.values()) manager.destroy()
    this._tooltipManagers.clear()
  }

  /** Returns the manager of the drawn popup, which the components of a stage share. */
  getCustomTooltipManager(id?: string): KroCustomTooltipManager {
    return getOrMake(this._customTooltipManagers, (id || '_kroCustomTooltip') + this._stage.getId(), key => {
      const Manager = lateClass<typeof KroCustomTooltipManager>('KroCustomTooltipManager')
      return new Manager(this, key)
    })
  }

  /** Replaces the touch manager with a new one, which has no listeners yet. */
  initializeTouchManager(): void {
    const Manager = lateClass<typeof KroTouchManager>('KroTouchManager')
    this._touchManager = new Manager('touchmanager', this)
  }

  getTouchManager(): KroTouchManager {
    if (!this._touchManager) this.initializeTouchManager()
    return this._touchManager!
  }

  getJsExt(): KroJsExt {
    this._jsExt ??= this._implFactory.newJsExt()
    return this._jsExt
  }
}
KroObj.createSubclass(KroContext, KroObj, 'KroContext')

let contextCount = 0

function getOrMake<Value>(table: Map<string, Value>, key: string, make: (key: string) => Value): Value {
  let value = table.get(key)
  if (!value) {
    value = make(key)
    table.set(key, value)
  }
  return value
}
