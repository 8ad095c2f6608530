import { KroTimer } from '../animation/timer.ts'
import { KroObj, lateClass } from '../core/obj.ts'
import { KroContext } from '../display/context.ts'
import type { KroImplFactory } from '../display/factory.ts'

/** The context of a drawing on a canvas, which is painted anew as a whole. */
export class KroCanvasContext extends KroContext {
  /** Images that a repaint has begun to load. */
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

  /** One repaint, after the running work, serves all that ask for it until then. */
  override queueRender(): void {
    if (this._renderTimer) return
    this._renderTimer = new KroTimer(this, 0, this._render, this, 1)
    this._renderTimer.start()
  }

  /** Each step would paint all anew. */
  override supportsAnimation(): boolean {
    return false
  }

  incAsyncLoadCount(): void {
    this._loadCount++
  }

  /** The last image that arrives brings a repaint with all of them. */
  decAsyncLoadCount(): void {
    this._loadCount = Math.max(0, this._loadCount - 1)
    if (this._loadCount === 0) this.queueRender()
  }

  /** A canvas needs no mending; see `KroSvgContext`. */
  fixBrowserTextRTL(): void {}

  /** What asks for a repaint during this one gets another. */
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
