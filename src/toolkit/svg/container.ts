import {
  KroObj,
  type KroSvgContext,
  KroTextSizes,
  type PlatformContainer,
  type PlatformObject,
} from '#toolkit'
import { KroSvgDisplayable } from './displayable.ts'
import { remeasureFiltered } from './filter-region.ts'

/** Its element contains those of its children, in the order of the display objects. */
export class KroSvgContainer extends KroSvgDisplayable implements PlatformContainer {
  constructor(id?: string) {
    super()
    if (new.target === KroSvgContainer) this._Init(id, 'g')
  }

  addChild(child: PlatformObject): void {
    this._takeIn(child)
    this.getElem().append(outerElemOf(child))
    remeasureFiltered(this._obj)
  }

  addChildAt(child: PlatformObject, index: number): void {
    const next = this._obj._getChildren()?.[index]
    if (!next) {
      this.addChild(child)
      return
    }
    this._takeIn(child)
    outerElemOf(next.getImpl()).before(outerElemOf(child))
    remeasureFiltered(this._obj)
  }

  _takeIn(child: PlatformObject): void {
    const moved = child as unknown as KroSvgDisplayable
    if (moved._getHome() !== this._getHome()) moved._moveTo(this._getHome())
  }

  override _moveTo(home: KroSvgContext): void {
    super._moveTo(home)
    for (const child of this._obj._getChildren() ?? []) this._takeIn(child.getImpl())
  }

  removeChild(child: PlatformObject): void {
    outerElemOf(child).remove()
  }

  swap(first: PlatformObject, second: PlatformObject): void {
    const place = document.createComment('')
    outerElemOf(first).replaceWith(place)
    outerElemOf(second).replaceWith(outerElemOf(first))
    place.replaceWith(outerElemOf(second))
  }
}
KroObj.createSubclass(KroSvgContainer, KroSvgDisplayable, 'KroSvgContainer')

export function outerElemOf(impl: PlatformObject): SVGGraphicsElement {
  return (impl as unknown as KroSvgDisplayable).getOuterElem()
}

export class KroSvgStage extends KroSvgContainer {
  declare _SVGRoot: SVGSVGElement

  constructor(root?: SVGSVGElement, id?: string) {
    super()
    if (new.target === KroSvgStage) this._Init(root, id)
  }

  override _Init(root: any, id: any): void {
    super._Init(id, 'g')
    this._SVGRoot = root
    this.disableSelection(this._elem)
    KroTextSizes.shieldTexts(this._elem)
  }

  getSVGRoot(): SVGSVGElement {
    return this._SVGRoot
  }

  /** Prevents texts inside the element from being selected. */
  disableSelection(elem: SVGElement): void {
    for (const type of ['selectstart', 'select']) elem.addEventListener(type, event => event.preventDefault())
  }
}
KroObj.createSubclass(KroSvgStage, KroSvgContainer, 'KroSvgStage')
