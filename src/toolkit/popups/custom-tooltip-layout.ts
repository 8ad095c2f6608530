import { KroPathUtils } from '../draw/path.ts'
import type { KroPoint } from '../draw/values.ts'

/** The space to the left and right of an action. */
const MENU_PADDING_LEFT = 21
const MENU_PADDING_RIGHT = 10
const ITEM_GAP = 5
const POINTER_BASE = 12
const CORNER = 5

export interface Size {
  w: number
  h: number
}

interface Row {
  /** The top of the text. */
  y: number
  h: number
}

export interface TooltipLayout {
  /** The size of the panel, and that of the drawing, which also has room for the border and the pointer. */
  panel: Size
  display: Size
  /** The position of the panel in the drawing. */
  offset: { x: number; y: number }
  borderWidth: number
  /** The distance from the panel's edges to the left side and the top of the text. */
  inset: number
  itemX: number
  rows: Row[]
  divider: { x: number; w: number }
}

/** Lays out a text with the actions below it. If the panel has a pointer, `pointer` is the position of its tip. */
export function layOutTooltip(
  text: Size | undefined,
  items: readonly Size[],
  pointer?: KroPoint,
): TooltipLayout {
  const borderWidth = pointer ? 3 : 2
  const padding = pointer ? 10 : 4
  const inset = padding + borderWidth / 2
  let height = text?.h ?? 0
  if (items.length) height += text ? ITEM_GAP : ITEM_GAP / 2
  const rows = items.map(({ h }, index) => {
    if (index) height += ITEM_GAP
    const row = { y: inset + height, h }
    height += h
    return row
  })
  if (items.length) height += ITEM_GAP / 2
  const itemWidths = items.map(({ w }) => MENU_PADDING_LEFT + w + MENU_PADDING_RIGHT)
  const contentWidth = Math.max(0, text?.w ?? 0, ...itemWidths) + 2 * padding
  const panel = { w: contentWidth + borderWidth, h: inset + height + inset }
  return {
    panel,
    ...placeInDrawing(panel, borderWidth, pointer),
    borderWidth,
    inset,
    itemX: MENU_PADDING_LEFT,
    rows,
    divider: { x: (panel.w - 0.95 * contentWidth) / 2, w: 0.95 * contentWidth },
  }
}

/** The drawing includes the tip of the pointer. */
function placeInDrawing(
  { w, h }: Size,
  border: number,
  pointer: KroPoint | undefined,
): Pick<TooltipLayout, 'display' | 'offset'> {
  const offset = { x: border / 2, y: border / 2 }
  if (!pointer) return { display: { w: w + border, h: h + border }, offset }
  const displayHeight = Math.max(h, pointer.y) + border
  if (pointer.x > w) return { display: { w: pointer.x, h: displayHeight }, offset }
  return {
    display: { w: w - pointer.x + border, h: displayHeight },
    offset: { x: offset.x - pointer.x, y: offset.y },
  }
}

/** Returns the outline of a panel with rounded corners, and a pointer on the side where its tip is. */
export function outlineWithPointer({ w, h }: Size, { x, y }: KroPoint): string {
  const { moveTo, lineTo, arcTo, closePath } = KroPathUtils
  const base = h / 2 < POINTER_BASE ? h / 3 : POINTER_BASE
  const corner = (toX: number, toY: number) => arcTo(CORNER, Math.PI / 2, 1, toX, toY)
  const isRight = x > w
  const rightSide = isRight ? lineTo(w, h / 2) + lineTo(x, y) + lineTo(w, h / 2 + base) : ''
  const leftSide = isRight ? '' : lineTo(0, h / 2 + base) + lineTo(x, y) + lineTo(0, h / 2)
  return [
    moveTo(CORNER, 0),
    lineTo(w - CORNER, 0),
    corner(w, CORNER),
    rightSide,
    lineTo(w, h - CORNER),
    corner(w - CORNER, h),
    lineTo(CORNER, h),
    corner(0, h - CORNER),
    leftSide,
    lineTo(0, CORNER),
    corner(CORNER, 0),
    closePath(),
  ].join('')
}
