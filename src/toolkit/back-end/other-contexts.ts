import { KroDocumentUtils } from '../browser/document-utils.ts'
import { KroSvgUtils } from '../browser/svg-utils.ts'
import { KroObj, lateClass } from '../core/obj.ts'
import type { KroStage } from '../display/container.ts'
import { KroContext } from '../display/context.ts'
import type { KroImplFactory } from '../display/factory.ts'
import { KroPoint } from '../draw/values.ts'

// Contexts that no page of this system creates. Components check for them, and a host may provide their back ends.

interface XmlNode {
  addChild(node: unknown): void
}

interface XmlContainer extends XmlNode {
  Svg: Record<string, string>
  toSvg(): string
}

interface XmlFactory extends KroImplFactory {
  newDefs(): XmlNode
}

/** The context of a drawing that is written as markup. */
export class KroXmlContext extends KroContext {
  declare _document: XmlContainer
  declare _defs: XmlNode

  constructor(id?: string) {
    super()
    if (new.target === KroXmlContext) this.Init(id)
  }

  override Init(id?: any): void {
    const Factory = lateClass<new (context: KroContext) => XmlFactory>('KroXmlImplFactory')
    const Container = lateClass<new (id: string, name: string) => XmlContainer>('KroXmlContainer')
    const factory = new Factory(this)
    super.Init(factory, undefined, id)
    this._document = new Container(
      this.getStage()
        .getId()!
        .replace(/stage$/, 'svg'),
      'svg',
    )
    Object.assign(this._document.Svg, {
      width: '100%',
      height: '100%',
      xmlns: KroSvgUtils.SVG_NS,
      'xmlns:xlink': KroSvgUtils.XLINK_NS,
    })
    this._defs = factory.newDefs()
    this._document.addChild(this._defs)
    this._document.addChild(this.getStage().getImpl())
  }

  getDefs(): unknown {
    return this._defs
  }

  appendDefs(node: unknown): void {
    this._defs.addChild(node)
  }

  toSvg(): string {
    return this._document.toSvg()
  }

  override supportsAnimation(): boolean {
    return false
  }
}
KroObj.createSubclass(KroXmlContext, KroContext, 'KroXmlContext')

export class KroFlashContext extends KroContext {
  constructor(factory?: KroImplFactory, root?: Element, id?: string) {
    super()
    if (new.target === KroFlashContext) this.Init(factory, root, id)
  }
}
KroObj.createSubclass(KroFlashContext, KroContext, 'KroFlashContext')

/** A Flash stage fills its whole page. */
export const KroFlashDocumentUtils = {
  ...KroDocumentUtils,
  elementFromPoint: (_x: number, _y: number) => undefined,
  getStageAbsolutePosition: (_stage: KroStage) => new KroPoint(),
  getStageRelativePosition: (_stage: KroStage, x: number, y: number) => new KroPoint(x, y),
  isEventAvailableOutsideClip: () => false,
}
KroObj.createSubclass(KroFlashDocumentUtils, KroDocumentUtils, 'KroFlashDocumentUtils')
