import { buildRelativePath, getTextValue, type ZovNode } from '#page'

/** An image. Without a description it is treated as decoration. */
export function image(node: ZovNode): HTMLElement {
  const picture = document.createElement('img')
  const description = getTextValue(node.getAttribute('shortDesc'))
  picture.src = buildRelativePath(getTextValue(node.getAttribute('source')))
  picture.alt = description
  picture.role = description ? 'image' : 'presentation'
  if (!description) picture.ariaHidden = 'true'
  return picture
}
