import { readChoice, type ZovNode } from '#page'

/** What a page document says about a carousel. */
export interface CarouselSettings {
  orientation: 'horizontal' | 'vertical'
  /** Items on both sides of the current one, or one item at a time. */
  displayItems: 'circular' | 'oneByOne'
  /** Which controls there are: with a spin bar, with the position, with the buttons alone, or none. */
  controlArea: 'full' | 'small' | 'compact' | 'none'
  halign: 'center' | 'start' | 'end'
  valign: 'middle' | 'top' | 'bottom'
  /** The size of an item by that of its neighbour towards the current one. */
  auxiliaryScale: number
  /** How far an item stands out from that neighbour, by the neighbour's size. */
  auxiliaryOffset: number
  /** Whether a held item at the side shows itself in full size. */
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
