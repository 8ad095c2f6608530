import {
  KroHtmlTooltipManager,
  KroObj,
  KroSvgContext,
  KroSvgUtils,
  type Renderable,
  type RichTooltipManager,
} from '#toolkit'

export class KroHtmlRichTooltipManager extends KroHtmlTooltipManager implements RichTooltipManager {
  declare _storedContext: KroSvgContext | undefined

  constructor(id?: string) {
    super()
    if (new.target === KroHtmlRichTooltipManager) this.Init(id)
  }

  override Init(id?: string): void {
    this._storedContext = undefined
    super.Init(id)
  }

  override InitContent(tip: HTMLElement): void {
    const svg = KroSvgUtils.createSvgDocument('KroCustomTooltip')
    svg.style.display = 'block' // an inline element would have a gap below it
    tip.replaceChildren(svg)
    this._storedContext = new KroSvgContext(svg, 'tooltipStage')
  }

  GetStoredContext(): KroSvgContext | undefined {
    return this._storedContext
  }

  showRichElement(x: number, y: number, renderable: Renderable, useOffset: boolean): void {
    this.showRichElementAtPosition(x, y, renderable, useOffset, false)
  }

  showRichElementAtPosition(
    x: number,
    y: number,
    renderable: Renderable,
    useOffset: boolean,
    noEvents: boolean,
    popupClass?: string,
  ): void {
    const tip = this.getTooltipElem()
    KroHtmlTooltipManager.PrepElement(tip, popupClass)
    const context = this._storedContext
    if (!context) return
    context.getStage().removeChildren()
    context.getStage().addChild(renderable.getRootDisplayable())
    renderable.Render?.()
    context._root.setAttribute('width', String(renderable.getDisplayWidth()))
    context._root.setAttribute('height', String(renderable.getDisplayHeight()))
    this.PostElement(tip, x, y, noEvents, useOffset)
  }

  override hideTooltip(): void {
    super.hideTooltip()
    this._storedContext?.getStage().removeChildren()
  }
}
KroObj.createSubclass(KroHtmlRichTooltipManager, KroHtmlTooltipManager, 'KroHtmlRichTooltipManager')
