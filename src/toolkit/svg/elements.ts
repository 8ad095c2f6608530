import { KroColorUtils, type KroDisplayable, type KroMatrix, KroRectangle, KroSvgUtils } from '#toolkit'
import type { KroSvgDisplayable } from './displayable.ts'

/** An element with the platform object that it belongs to. */
interface DrawnElement extends Element {
  _kroOwner?: KroSvgDisplayable
}

export function linkElement(elem: DrawnElement, owner: KroSvgDisplayable): void {
  elem._kroOwner = owner
}

export function ownerOf(elem: EventTarget | null): KroSvgDisplayable | undefined {
  return (elem as DrawnElement | null)?._kroOwner
}

/** Returns the display object that an element belongs to. */
export function findDisplayable(elem: EventTarget | null | undefined): KroDisplayable | undefined {
  for (let node = elem as Node | null; node; node = node.parentNode) {
    const obj = ownerOf(node)?.getObj()
    if (obj) return obj
  }
  return undefined
}

/** An attribute without a value is removed. */
export type AttributeValue = string | number | null | undefined
export type Attributes = Record<string, AttributeValue>

export function setAttribute(elem: Element, name: string, value: AttributeValue): void {
  if (value == null) elem.removeAttribute(name)
  else elem.setAttribute(name, String(value)) // faster than a conversion by the browser
}

/** Writes an attribute only if its value changes. */
export function updateAttribute(elem: Element, name: string, value: AttributeValue): void {
  if (value == null || elem.getAttribute(name) !== String(value)) setAttribute(elem, name, value)
}

export function setAttributes(elem: Element, values: Attributes): void {
  for (const [name, value] of Object.entries(values)) setAttribute(elem, name, value)
}

export function writeLink(elem: Element, address: string): void {
  elem.setAttributeNS(KroSvgUtils.XLINK_NS, 'xlink:href', address)
}

/** Returns the box of an element in its own coordinates, or undefined if the browser does not render it. */
export function measureElement(elem: SVGGraphicsElement): KroRectangle | undefined {
  if (!elem.isConnected) return undefined
  const { x, y, width, height } = elem.getBBox()
  // An element that is not rendered has an empty box at the origin.
  if (!width && !height && elem.getClientRects().length === 0) return undefined
  return new KroRectangle(x, y, width, height)
}

export function referenceTo(id: string): string {
  return `url(#${id})`
}

export function transformOf(matrix: KroMatrix): string {
  return `matrix(${matrix._toList()})`
}

const COLOR = /^\s*(?:#[\da-f]+|[a-z]+|(?:rgb|hsl|hwb|var|color|(?:ok)?(?:lab|lch))a?\([^()]*\))\s*$/i

/**
 * Converts a colour to CSS, where the alpha does not come first. Returns undefined for anything else, since data could
 * contain a URL, which the browser would request.
 */
export function cssColor(color: string | undefined): string | undefined {
  if (!color || !COLOR.test(color)) return undefined
  return color.startsWith('#') && color.length === 9 ? KroColorUtils.getRGBA(color) : color
}
