import { getComputedStyle, getElementLeft, getElementTop, readInteger } from '#page'

/** What a popup stands beside, and on which side of it. */
export interface Placement {
  /** The popup stays within the page's view. */
  view: HTMLElement
  target: HTMLElement
  align: unknown
}

/** Puts a popup where its behaviour wants it. One that is larger than the view takes all the room that there is. */
export function placePopup(popup: HTMLElement, { view, target, align }: Placement): void {
  const { style } = popup
  for (const side of ['left', 'right', 'top', 'bottom'] as const) style[side] = ''
  const margins = readMargins(popup)
  const width = popup.offsetWidth + margins.left + margins.right
  const height = popup.offsetHeight + margins.top + margins.bottom

  if (width > view.offsetWidth) style.left = style.right = '0px'
  else style.left = keepInside(getElementLeft(target), width, view.offsetWidth)

  const ofTarget = readMargins(target)
  const top = getElementTop(target) - ofTarget.top
  const bottom = getElementTop(target) + target.offsetHeight + ofTarget.bottom
  const whole = view.offsetHeight
  if (height > whole) style.top = style.bottom = '0px'
  else if (align === 'before') style.bottom = keepInside(whole - top, height, whole)
  else if (align === 'overlapBottom') style.bottom = keepInside(whole - bottom, height, whole)
  else if (align === 'overlapTop') style.top = keepInside(top, height, whole)
  else style.top = keepInside(bottom, height, whole)
}

/** The place next to the wanted one that leaves nothing outside. */
function keepInside(start: number, size: number, whole: number): string {
  return `${Math.max(0, Math.min(start, whole - size))}px`
}

function readMargins(element: HTMLElement) {
  const { marginLeft, marginRight, marginTop, marginBottom } = getComputedStyle(element)
  const [left, right, top, bottom] = [marginLeft, marginRight, marginTop, marginBottom].map(margin =>
    readInteger(margin, 0),
  ) as [number, number, number, number]
  return { left, right, top, bottom }
}
