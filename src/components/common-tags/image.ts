import { buildRelativePath, getTextValue, type ZovNode } from '#page'

/** An image. Without a description it is treated as decoration. Without a source its place stays empty. */
export function image(node: ZovNode): HTMLElement {
  const picture = document.createElement('img')
  const source = getTextValue(node.getAttribute('source'))
  const description = source && getTextValue(node.getAttribute('shortDesc'))
  if (source) picture.src = buildRelativePath(source)
  picture.alt = description
  picture.role = description ? 'image' : 'presentation'
  if (!description) picture.ariaHidden = 'true'
  return picture
}
