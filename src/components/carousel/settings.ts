import { readChoice, type ZovNode } from '#page'

/** The attributes of a carousel in the page document. */
export interface CarouselSettings {
  orientation: 'horizontal' | 'vertical'
  /** Whether there are items on both sides of the current one, or only one item is shown at a time. */
  displayItems: 'circular' | 'oneByOne'
  /** The controls: buttons with a spin bar and the position, buttons with the position, only buttons, or none. */
  controlArea: 'full' | 'small' | 'compact' | 'none'
  halign: 'center' | 'start' | 'end'
  valign: 'middle' | 'top' | 'bottom'
  /** The size of an item, relative to its neighbour on the side of the current one. */
  auxiliaryScale: number
  /** How far an item is shifted from that neighbour, relative to the neighbour's size. */
  auxiliaryOffset: number
  /** Whether an item at the side is shown in full size while it is held. */
  auxiliaryPopOut: 'off' | 'hover'
  shortDesc: string
}

export function readSettings(node: ZovNode): CarouselSettings {
  const read = (name: string) => node.getAttribute(name)
  return {
    orientation: readChoice(read('orientation'), 'horizontal', 'vertical'),
    displayItems: readChoice(read('displayItems'), 'circular', 'oneByOne'),
    controlArea: readChoice(read('controlArea'), 'full', 'small', 'compact', 'none'),
    halign: readChoice(read('halign'), 'center', 'start', 'end'),
    valign: readChoice(read('valign'), 'middle', 'top', 'bottom'),
    auxiliaryScale: readNumber(read('auxiliaryScale'), 0.8),
    auxiliaryOffset: readNumber(read('auxiliaryOffset'), 0.45),
    auxiliaryPopOut: readChoice(read('auxiliaryPopOut'), 'off', 'hover'),
    shortDesc: String(read('shortDesc') ?? ''),
  }
}

function readNumber(raw: unknown, otherwise: number): number {
  const value = Number.parseFloat(String(raw))
  return Number.isNaN(value) ? otherwise : value
}
