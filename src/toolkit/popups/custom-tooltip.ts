import { KroObj } from '../core/obj.ts'
import { KroContainer } from '../display/container.ts'
import type { KroContext } from '../display/context.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { KroFont, KroTextUtils } from '../display/font.ts'
import { KroLayoutUtils } from '../display/layout.ts'
import { KroPath, KroRect } from '../display/shapes.ts'
import { KroStyleUtils } from '../display/style-utils.ts'
import { KroText, largestThat, type TextMeter } from '../display/text.ts'
import { KroTextArea } from '../display/text-area.ts'
import { type KroFill, KroSolidFill } from '../draw/fills.ts'
import { KroSolidStroke } from '../draw/strokes.ts'
import { KroPoint } from '../draw/values.ts'
import type { KroCustomTooltipItem } from './custom-tooltip-items.ts'
import { layOutTooltip, outlineWithPointer, type Size, type TooltipLayout } from './custom-tooltip-layout.ts'

/** The actions, by the display objects that draw them. */
const actions = new WeakMap<KroDisplayable, KroCustomTooltipItem>()

export function actionOf(displayable: KroDisplayable | undefined): KroCustomTooltipItem | undefined {
  return displayable && actions.get(displayable)
}

/** A small panel with a text, actions to tap, or both. The caller adds it to a stage and calls `Render`. */
export class KroCustomTooltip extends KroContainer {
  static readonly DEFAULT_BORDER_COLOR = 'gray'
  static readonly DEFAULT_BACKGROUND_COLOR = '#ffffff'

  static readonly TOOLTIP_ONLY = 'tooltipOnly'
  static readonly MENU_ONLY = 'menuOnly'
  static readonly MENU_AND_TOOLTIP = 'menuAndTooltip'
  static readonly EMPTY = 'empty'

  declare _text: string | undefined
  declare _borderColor: string | undefined
  declare _menuFontSize: number
  declare _fill: KroFill | undefined
  declare _font: KroFont
  declare _includePointer: boolean
  /** The tip of the pointer, relative to the panel's top left corner. */
  declare _pointerLocation: KroPoint
  declare _menuItems: KroCustomTooltipItem[]
  declare _displaySize: Size

  constructor(context?: KroContext, id?: string) {
    super()
    if (new.target === KroCustomTooltip) this.Init(context!, id)
  }

  override Init(context: KroContext, id?: string): void {
    super.Init(context, id)
    this._menuFontSize = 11
    this._fill = new KroSolidFill(KroCustomTooltip.DEFAULT_BACKGROUND_COLOR)
    this._font = new KroFont(11)
    this._includePointer = false
    this._pointerLocation = new KroPoint()
    this._menuItems = []
    this._displaySize = { w: 0, h: 0 }
  }

  getRootDisplayable(): this {
    return this
  }

  UpdateTooltipSize(w: number, h: number): void {
    this._displaySize = { w, h }
  }

  getDisplayWidth(): number {
    return this._displaySize.w
  }

  getDisplayHeight(): number {
    return this._displaySize.h
  }

  setIncludePointer(includePointer: boolean): void {
    this._includePointer = includePointer
  }

  setMenuFontSize(size: number): void {
    this._menuFontSize = size
  }

  getTooltipBorderColor(): string | undefined {
    return this._borderColor
  }

  setTooltipBorderColor(color: string | undefined): void {
    this._borderColor = color
  }

  setTooltipFill(fill: KroFill | undefined): void {
    this._fill = fill
  }

  setFont(font: KroFont): void {
    this._font = font
  }

  getTooltipText(): string | undefined {
    return this._text
  }

  setTooltipText(text: string | undefined): void {
    this._text = text
  }

  hasTooltip(): boolean {
    return !!this._text
  }

  addMenuItem(item: KroCustomTooltipItem): void {
    this._menuItems.push(item)
  }

  getMenuItems(): KroCustomTooltipItem[] {
    return this._menuItems
  }

  hasMenuItems(): boolean {
    return this._menuItems.length > 0
  }

  containsMenuId(id: string): boolean {
    return this._menuItems.some(item => item.getId() === id)
  }

  clearMenuItems(): void {
    this._menuItems = []
  }

  clearContent(): void {
    this.clearMenuItems()
    this._borderColor = undefined
    this._text = undefined
  }

  getTooltipType(): string {
    if (this.hasMenuItems()) {
      return this.hasTooltip() ? KroCustomTooltip.MENU_AND_TOOLTIP : KroCustomTooltip.MENU_ONLY
    }
    return this.hasTooltip() ? KroCustomTooltip.TOOLTIP_ONLY : KroCustomTooltip.EMPTY
  }

  Render(): void {
    this.destroyChildren()
    const type = this.getTooltipType()
    if (type === KroCustomTooltip.EMPTY) return
    this.setAlpha(type === KroCustomTooltip.TOOLTIP_ONLY ? 0.9 : 1)
    const text = this.hasTooltip() ? this._addText() : undefined
    const items = this._menuItems.map(item => this._addItemText(item))
    const pointer = this._includePointer ? this._pointerLocation : undefined
    const layout = layOutTooltip(text && sizeOf(text), items.map(sizeOf), pointer)
    this.UpdateTooltipSize(layout.display.w, layout.display.h)
    this.setTranslateX(layout.offset.x)
    this.setTranslateY(layout.offset.y)
    this._addBackground(layout, pointer)
    if (text) {
      placeAtStart(text, layout.inset, layout)
      text.setTranslateY(layout.inset + this._font.getSize())
    }
    items.forEach((itemText, index) => {
      placeAtStart(itemText, layout.itemX, layout)
      itemText.setY(layout.rows[index]!.y)
      this._addHitArea(index, layout)
      this._addDivider(index, layout)
    })
  }

  _addText(): KroTextArea {
    const text = new KroTextArea(this._context, 0, 0)
    this.addChild(text)
    KroTextUtils.applyFont(text, this._font)
    text.setMaxWidth(Number.POSITIVE_INFINITY)
    const room = roomFor(TEXT_MARGIN)
    text.setText(breakWords(this._text!, room, text))
    text.setMaxWidth(room)
    return text
  }

  _addItemText(item: KroCustomTooltipItem): KroText {
    const text = new KroText(this._context, item.getText(), 0, 0)
    this.addChild(text)
    KroTextUtils.applyFont(text, this._font)
    text.setFontSize(this._menuFontSize)
    text.setMaxWidth(roomFor(ITEM_MARGIN))
    text.alignTop()
    if (item.isDisabled()) text.setAlpha(0.5)
    actions.set(text, item)
    return text
  }

  _addBackground({ panel, borderWidth }: TooltipLayout, pointer: KroPoint | undefined): void {
    const background = pointer
      ? new KroPath(this._context, outlineWithPointer(panel, pointer))
      : new KroRect(this._context, 0, 0, panel.w, panel.h)
    this._fill ??= new KroSolidFill(KroCustomTooltip.DEFAULT_BACKGROUND_COLOR)
    background.setFill(this._fill)
    const color = this._borderColor ?? KroCustomTooltip.DEFAULT_BACKGROUND_COLOR
    background.setStroke(
      this.hasTooltip()
        ? new KroSolidStroke(color, 1, borderWidth)
        : new KroSolidStroke('rgb(229,232,238)', 1, 1),
    )
    this.addChildAt(background, 0)
  }

  /** Adds the area that reacts to taps on an action. There is no gap between the areas of neighbouring actions. */
  _addHitArea(index: number, { panel, rows }: TooltipLayout): void {
    const { y, h } = rows[index]!
    const area = new KroRect(this._context, 0, y - 2.5, panel.w, h + 5)
    area.setFill(new KroSolidFill('white', 0))
    this.addChild(area)
    actions.set(area, this._menuItems[index]!)
  }

  /** Adds a line below the tooltip's text, and wherever a menu separates its items. */
  _addDivider(index: number, { rows, divider }: TooltipLayout): void {
    const menuItem = this._menuItems[index]!._menuItem
    const { y } = rows[index]!
    if (!index) {
      if (this.hasTooltip())
        this.renderDivider(this, divider.x, y - 5, divider.w, new KroSolidFill('gray', 1))
    } else if (this._menuItems[index - 1]!._menuItem && menuItem?.hasSeparatorBefore()) {
      this.renderDivider(this, divider.x, y - 2.5, divider.w, new KroSolidFill('gray', 0.5))
    }
  }

  renderDivider(parent: KroContainer, x: number, y: number, w: number, fill: KroFill): void {
    const divider = new KroRect(this._context, x, y, w, 1)
    divider.setFill(fill)
    parent.addChild(divider)
  }
}
KroObj.createSubclass(KroCustomTooltip, KroContainer, 'KroCustomTooltip')

/** The space that a panel needs around a text and around an action, with a little to spare. */
const TEXT_MARGIN = 30
const ITEM_MARGIN = 60

/** Returns the width that is left for a text, so that no panel is wider than the window. */
function roomFor(margin: number): number {
  return (globalThis.innerWidth ?? Number.POSITIVE_INFINITY) - margin
}

/** Breaks the words that are wider than a line. */
function breakWords(text: string, width: number, meter: TextMeter): string {
  const fits = (part: string) => meter.measureText(part).w <= width
  const breakWord = (word: string): string => {
    if (fits(word)) return word
    const length = Math.max(
      1,
      largestThat(count => fits(word.slice(0, count)), word.length),
    )
    return `${word.slice(0, length)}\n${breakWord(word.slice(length))}`
  }
  return text.replace(/\S+/g, breakWord)
}

/** Places a text at this distance from the side of the panel where reading starts. */
function placeAtStart(text: KroText, inset: number, { panel }: TooltipLayout): void {
  if (KroStyleUtils.isLocaleR2L()) {
    KroLayoutUtils.alignTextEnd(text)
    text.setTranslateX(panel.w - inset)
  } else text.setTranslateX(inset)
}

function sizeOf(text: KroText): Size {
  return text.getDimensions() ?? { w: 0, h: 0 }
}
