import { getTextValue, isNodeRendered, type ZovNode } from '#page'

/** Adds space between components. Its size is in pixels. */
export function spacer(node: ZovNode): HTMLElement {
  const width = getTextValue(node.getAttribute('width'))
  const height = getTextValue(node.getAttribute('height'))
  if (!isNodeRendered(node) || (!width && !height)) return document.createElement('span')
  const room = document.createElement('div')
  room.style.marginBlockStart = `${height || 0}px`
  if (width) {
    room.style.display = 'inline-block'
    room.style.marginInlineEnd = `${width}px`
  }
  return room
}
