import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { KroPoint, KroRectangle } from '../draw/values.ts'
import { KroAgent } from './agent.ts'

/** Shows texts over the page. Positions are page coordinates. */
export class KroTooltipManager extends KroObj {
  showDatatip(_x: number, _y: number, _text: string, _borderColor?: string): void {}

  /** With `trackMouse`, a tooltip that is already visible is updated without a delay. */
  showTooltip(
    _x: number,
    _y: number,
    _text: string | undefined,
    _obj?: unknown,
    _trackMouse?: boolean,
    _borderColor?: string,
  ): void {}

  hideTooltip(): void {}

  /** Removes everything that was added to the page. */
  destroy(): void {}
}
KroObj.createSubclass(KroTooltipManager, KroObj, 'KroTooltipManager')

/** The distance from the finger to the tip above it. */
const FINGER_GAP = 30
/** On devices without touch, data tips appear to the right of and above the pointer, tooltips below it. */
const DATATIP_GAP = 12
const TOOLTIP_GAP = 22
/** The space between a tip and the edge of the window on touch devices. */
const EDGE_GAP = 2
/** The padding of the styled popup classes, left and right together. */
const PADDING = 4

/**
 * Shows tips in one element over the page, which is found by its id. Tooltips appear after a delay, data tips
 * immediately. Both stay until they are hidden.
 */
export class KroHtmlTooltipManager extends KroTooltipManager {
  static readonly SHOW_DELAY = 500
  static readonly BORDER_COLOR = '#9ba2b0'

  /** The style sheet for visualisations defines these classes. */
  static readonly UNSTYLED_POPUP_CLASS = 'QrxKROUnstyledPopup'
  static readonly DATATIP_POPUP_CLASS = 'QrxKRODatatipPopup'
  static readonly TOOLTIP_POPUP_CLASS = 'QrxKROTooltipPopup'

  declare _id: string
  declare _isTooltip: boolean
  declare _isDisplayed: boolean
  declare _showTimer: ReturnType<typeof setTimeout> | undefined
  declare _pending: { x: number; y: number; text: string }
  /** Whether the tip was moved away from the right edge. */
  declare _isRightAdjusted: boolean

  constructor(id?: string) {
    super()
    if (new.target === KroHtmlTooltipManager) this.Init(id)
  }

  Init(id?: string): void {
    this._id = id || '_kroTooltip'
    this._isTooltip = true
    this._isDisplayed = false
    this._isRightAdjusted = false
    this.getTooltipElem()
  }

  override showDatatip(x: number, y: number, text: string, borderColor?: string): void {
    this._isTooltip = false
    this.showTextAtPosition(x, y, text, borderColor, true, KroHtmlTooltipManager.DATATIP_POPUP_CLASS)
  }

  override showTooltip(
    x: number,
    y: number,
    text: string | undefined,
    _obj?: unknown,
    trackMouse = true,
    borderColor?: string,
  ): void {
    if (!text) return
    this._pending = { x, y, text }
    if (this._showTimer) return
    this.getTooltipElem().style.borderColor = borderColor || KroHtmlTooltipManager.BORDER_COLOR
    if (isTouchDevice() || (this._isDisplayed && trackMouse)) this._showPending()
    else this._showTimer = setTimeout(() => this.handleShowTimer(), KroHtmlTooltipManager.SHOW_DELAY)
  }

  handleShowTimer(): void {
    this._showTimer = undefined
    this._isDisplayed = true
    this._showPending()
  }

  /** Does not create the tooltip element if it is missing. */
  override hideTooltip(): void {
    clearTimeout(this._showTimer)
    this._showTimer = undefined
    this._isDisplayed = false
    const tip = document.getElementById(this._id)
    if (!tip || tip.style.visibility === 'hidden') return
    const nowhere = { width: '0px', height: '0px', left: '0px', top: '0px' }
    // Content that overflows would make a right-to-left page scroll.
    Object.assign(tip.style, nowhere, { visibility: 'hidden', overflow: 'hidden' })
  }

  override destroy(): void {
    this.hideTooltip()
    document.getElementById(this._id)?.remove()
  }

  /** Each "\n" and "<br>" starts a new line. Any other markup is shown as text. */
  showTextAtPosition(
    x: number,
    y: number,
    text: string,
    borderColor: string | undefined,
    useOffset: boolean,
    popupClass?: string,
  ): void {
    const content = document.createElement('span')
    const lines = text.split(/\n|<br>/)
    content.append(...lines.flatMap((line, index) => (index ? [document.createElement('br'), line] : [line])))
    if (borderColor) this.getTooltipElem().style.borderColor = borderColor
    this.showElementAtPosition(x, y, content, useOffset, true, popupClass)
  }

  showElementAtPosition(
    x: number,
    y: number,
    content: Element,
    useOffset: boolean,
    noEvents: boolean,
    popupClass?: string,
  ): void {
    const tip = this.getTooltipElem()
    KroHtmlTooltipManager.PrepElement(tip, popupClass)
    tip.replaceChildren(content)
    this.PostElement(tip, x, y, noEvents, useOffset)
  }

  static PrepElement(
    tip: HTMLElement,
    popupClass: string = KroHtmlTooltipManager.UNSTYLED_POPUP_CLASS,
  ): void {
    tip.className = popupClass
  }

  /** Positions the filled element in its natural size, and shows it. */
  PostElement(tip: HTMLElement, x: number, y: number, noEvents: boolean, useOffset: boolean): void {
    // Start at the left, because a tip near the right edge would wrap earlier.
    const natural = { width: '', height: '', left: '0px', top: '0px', overflow: '' }
    Object.assign(tip.style, natural, { pointerEvents: noEvents ? 'none' : 'auto' })
    const offset = useOffset ? this.getOffsets(tip) : new KroPoint()
    this.positionTip(tip, x + offset.x, y + offset.y, x, y)
    tip.style.visibility = 'visible'
  }

  getTooltipElem(): HTMLElement {
    const known = document.getElementById(this._id)
    if (known) return known
    const tip = document.createElement('div')
    tip.id = this._id
    tip.style.visibility = 'hidden'
    document.body.append(tip)
    this.InitContent(tip)
    return tip
  }

  /** Called when the element has been created. */
  InitContent(_tip: HTMLElement): void {}

  /** Returns the offset from the pointer to the tip's top left corner. */
  getOffsets({ offsetWidth: w, offsetHeight: h }: HTMLElement): KroPoint {
    if (isTouchDevice()) return new KroPoint(-w / 2, -FINGER_GAP - h)
    const [x, y] = this._isTooltip ? [0, TOOLTIP_GAP] : [DATATIP_GAP, -DATATIP_GAP - h]
    return new KroPoint(KroAgent.getAgent().isRightToLeft() ? -x - w : x, y)
  }

  /** Keeps the tip on the page: touch devices push it in, others move it to the other side of the pointer. */
  positionTip(tip: HTMLElement, x: number, y: number, pointerX: number, pointerY: number): void {
    const { scrollX, scrollY, innerWidth, innerHeight } = window
    const { clientWidth, clientHeight } = document.body
    const { offsetWidth: w, offsetHeight: h } = tip
    let [left, top] = [x, y]
    let isTooWide: boolean
    if (isTouchDevice()) {
      const right = scrollX + innerWidth - EDGE_GAP
      const bottom = scrollY + innerHeight - EDGE_GAP
      this._isRightAdjusted = x >= scrollX + EDGE_GAP && x + w > right
      left = Math.max(scrollX + EDGE_GAP, Math.min(x, right - w))
      top = Math.max(scrollY + EDGE_GAP, Math.min(y, bottom - h))
      isTooWide = left + w > clientWidth
    } else {
      if (x < scrollX || x + w > scrollX + clientWidth) left = 2 * pointerX - x - w
      if (y < scrollY || y + h > scrollY + clientHeight) top = 2 * pointerY - y - h
      // A large tip may fit on neither side of the pointer.
      left = Math.max(scrollX, Math.min(left, scrollX + clientWidth - w))
      top = Math.max(scrollY, top)
      isTooWide = left > clientWidth
    }
    if (isTooWide) tip.style.width = `${tip.clientWidth - paddingOf(tip)}px`
    tip.style.left = `${left}px`
    tip.style.top = `${top}px`
  }

  getTooltipBox(): KroRectangle {
    return KroHtmlTooltipManager.getContentBox(this.getTooltipElem())
  }

  static getContentBox(tip: HTMLElement): KroRectangle {
    const { left, top } = tip.style
    return new KroRectangle(
      Number.parseInt(left, 10),
      Number.parseInt(top, 10),
      tip.offsetWidth,
      tip.offsetHeight,
    )
  }

  _showPending(): void {
    const { x, y, text } = this._pending
    this._isTooltip = true
    this.showTextAtPosition(x, y, text, undefined, true, KroHtmlTooltipManager.TOOLTIP_POPUP_CLASS)
  }
}
KroObj.createSubclass(KroHtmlTooltipManager, KroTooltipManager, 'KroHtmlTooltipManager')

/** Drawn content, which has a size after it is rendered. */
export interface Renderable {
  getRootDisplayable(): KroDisplayable
  Render?(): void
  getDisplayWidth(): number
  getDisplayHeight(): number
}

/** Shows drawn content over the page, in a separate drawing. */
export interface RichTooltipManager extends KroHtmlTooltipManager {
  /** Returns undefined if the page already had the tooltip element. */
  GetStoredContext(): KroContext | undefined
  showRichElement(x: number, y: number, renderable: Renderable, useOffset: boolean): void
  showRichElementAtPosition(
    x: number,
    y: number,
    renderable: Renderable,
    useOffset: boolean,
    noEvents: boolean,
    popupClass?: string,
  ): void
}

/** The drawings that tooltip elements belong to, by the ids of the elements. */
const drawings = new Map<string, { root: WeakRef<Element>; wasOnPage: boolean }>()

/**
 * Links a tooltip element to its drawing. The element is not inside the drawing, so this also removes the elements of
 * drawings that have left the page. A manager that is still in use creates its element again.
 */
export function linkTooltip(id: string, root: Element): void {
  for (const [tipId, drawing] of drawings) {
    const drawn = drawing.root.deref()
    if (drawn?.isConnected) drawing.wasOnPage = true
    else if (!drawn || drawing.wasOnPage) document.getElementById(tipId)?.remove()
    if (!drawn) drawings.delete(tipId)
  }
  drawings.set(id, { root: new WeakRef(root), wasOnPage: root.isConnected })
}

function isTouchDevice(): boolean {
  return KroAgent.getAgent().isTouchDevice()
}

function paddingOf(tip: HTMLElement): number {
  return tip.className === KroHtmlTooltipManager.UNSTYLED_POPUP_CLASS ? 0 : PADDING
}
