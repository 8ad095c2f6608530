import { getComputedStyle, getElementLeft, getElementTop, readInteger } from '#page'

/** The element that a popup is placed next to, and on which side. */
export interface Placement {
  /** The view of the page, which the popup must not extend beyond. */
  view: HTMLElement
  target: HTMLElement
  align: unknown
}

/** Places a popup as its behaviour specifies. If it is larger than the view, it fills the view. */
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

/** Returns the position closest to the requested one that keeps everything inside. */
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
