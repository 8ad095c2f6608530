import { KroAgent } from '../browser/agent.ts'
import { KroObj, lateClass } from '../core/obj.ts'
import { KroContext } from '../display/context.ts'
import type { KroImplFactory } from '../display/factory.ts'
import type { KroClipPath } from '../draw/clip-path.ts'

interface SvgFactory extends KroImplFactory {
  newDefs(): SVGDefsElement
}

/**
 * The context of a drawing in SVG. The root contains the definitions that shapes share, followed by the element of the
 * stage, which contains everything drawn.
 */
export class KroSvgContext extends KroContext {
  declare _defs: SVGDefsElement
  /** The clip path that was last defined under each id. */
  declare _clipPaths: Map<string, KroClipPath>

  constructor(root?: SVGSVGElement, id?: string) {
    super()
    if (new.target === KroSvgContext) this.Init(root, id)
  }

  override Init(root?: any, id?: any): void {
    const Factory = lateClass<new (context: KroContext) => SvgFactory>('KroSvgImplFactory')
    const factory = new Factory(this)
    this._defs = factory.newDefs()
    this._clipPaths = new Map()
    root.append(this._defs)
    super.Init(factory, root, id)
    const stage = this.getStage().getImpl() as unknown as { getElem(): SVGElement }
    root.append(stage.getElem())
  }

  getDefs(): SVGDefsElement {
    return this._defs
  }

  appendDefs(element: SVGElement): void {
    this._defs.append(element)
  }

  removeDefs(element: SVGElement): void {
    this._defs.removeChild(element)
  }

  /** Without a clip path, frees the id. */
  storeClipPath(id: string, clipPath?: KroClipPath): void {
    if (clipPath) this._clipPaths.set(id, clipPath)
    else this._clipPaths.delete(id)
  }

  /** Whether this very clip path is defined under the id. */
  hasClipPath(id: string, clipPath: KroClipPath): boolean {
    return this._clipPaths.get(id) === clipPath
  }

  /** On right-to-left pages, some desktop browsers confuse the start of a text with its end. */
  fixBrowserTextRTL(): void {
    const agent = KroAgent.getAgent()
    const isTurned = !agent.isTouchDevice() && (agent.isWebkit() || agent.getName().includes('opera'))
    this._root.setAttribute('text-anchor', isTurned ? 'end' : 'start')
  }
}
KroObj.createSubclass(KroSvgContext, KroContext, 'KroSvgContext')
