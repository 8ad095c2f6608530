import { KroTimer } from '../animation/timer.ts'
import { KroObj, lateClass } from '../core/obj.ts'
import { KroContext } from '../display/context.ts'
import type { KroImplFactory } from '../display/factory.ts'

/** The context of a drawing on a canvas. Each repaint paints the whole drawing. */
export class KroCanvasContext extends KroContext {
  /** The number of images that are loading. */
  declare _loadCount: number
  declare _renderTimer: KroTimer | undefined

  constructor(root?: HTMLCanvasElement, id?: string) {
    super()
    if (new.target === KroCanvasContext) this.Init(root, id)
  }

  override Init(root?: any, id?: any): void {
    const Factory = lateClass<new (context: KroContext) => KroImplFactory>('KroCanvasImplFactory')
    this._loadCount = 0
    super.Init(new Factory(this), root, id)
  }

  /** Schedules a repaint after the current task. Further calls until then are merged into it. */
  override queueRender(): void {
    if (this._renderTimer) return
    this._renderTimer = new KroTimer(this, 0, this._render, this, 1)
    this._renderTimer.start()
  }

  /** Each step of an animation would repaint the whole drawing. */
  override supportsAnimation(): boolean {
    return false
  }

  incAsyncLoadCount(): void {
    this._loadCount++
  }

  /** Queues a repaint when no image is loading any longer. */
  decAsyncLoadCount(): void {
    this._loadCount = Math.max(0, this._loadCount - 1)
    if (this._loadCount === 0) this.queueRender()
  }

  /** Does nothing: a canvas does not need this fix, see `KroSvgContext`. */
  fixBrowserTextRTL(): void {}

  /** A request during the repaint schedules another one. */
  _render(): void {
    this._renderTimer = undefined
    const stage = this.getStage().getImpl() as unknown as { render(): void }
    stage.render()
  }
}
KroObj.createSubclass(KroCanvasContext, KroContext, 'KroCanvasContext')

export const KroCanvasUtils = {
  createCanvasDocument(w?: number, h?: number, id?: string): HTMLCanvasElement {
    const canvas = document.createElement('canvas')
    if (id) canvas.id = id
    if (w) canvas.width = w
    if (h) canvas.height = h
    return canvas
  },
}
KroObj.createSubclass(KroCanvasUtils, KroObj, 'KroCanvasUtils')
