import { KroColorUtils, type KroDisplayable, type KroMatrix, KroRectangle, KroSvgUtils } from '#toolkit'
import type { KroSvgDisplayable } from './displayable.ts'

/** An element, with the object that it draws. */
interface DrawnElement extends Element {
  _kroOwner?: KroSvgDisplayable
}

export function linkElement(elem: DrawnElement, owner: KroSvgDisplayable): void {
  elem._kroOwner = owner
}

export function ownerOf(elem: EventTarget | null): KroSvgDisplayable | undefined {
  return (elem as DrawnElement | null)?._kroOwner
}

/** The display object that an element belongs to. */
export function findDisplayable(elem: EventTarget | null | undefined): KroDisplayable | undefined {
  for (let node = elem as Node | null; node; node = node.parentNode) {
    const obj = ownerOf(node)?.getObj()
    if (obj) return obj
  }
  return undefined
}

/** One without a value is removed. */
export type AttributeValue = string | number | null | undefined
export type Attributes = Record<string, AttributeValue>

export function setAttribute(elem: Element, name: string, value: AttributeValue): void {
  if (value == null) elem.removeAttribute(name)
  else elem.setAttribute(name, String(value)) // faster than leaving it to the browser
}

/** Writes an attribute only where its value changes. */
export function updateAttribute(elem: Element, name: string, value: AttributeValue): void {
  if (value == null || elem.getAttribute(name) !== String(value)) setAttribute(elem, name, value)
}

export function setAttributes(elem: Element, values: Attributes): void {
  for (const [name, value] of Object.entries(values)) setAttribute(elem, name, value)
}

export function writeLink(elem: Element, address: string): void {
  elem.setAttributeNS(KroSvgUtils.XLINK_NS, 'xlink:href', address)
}

/** The box of what an element shows in its own space; undefined while the browser does not render it. */
export function measureElement(elem: SVGGraphicsElement): KroRectangle | undefined {
  if (!elem.isConnected) return undefined
  const { x, y, width, height } = elem.getBBox()
  // What is not rendered measures as an empty box at the origin.
  if (!width && !height && !elem.checkVisibility()) return undefined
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
 * In CSS alpha does not come first. What is no colour paints nothing of its own: data could name an address, which the
 * browser would ask for.
 */
export function cssColor(color: string | undefined): string | undefined {
  if (!color || !COLOR.test(color)) return undefined
  return color.startsWith('#') && color.length === 9 ? KroColorUtils.getRGBA(color) : color
}
