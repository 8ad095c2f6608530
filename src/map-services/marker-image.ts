/** The picture of a marker on the stand-ins' map, which tells of mouse and finger by the events of the page. */
export function createMarkerImage(picture: string, tip = ''): HTMLImageElement {
  const image = new Image()
  image.src = picture
  image.title = tip
  image.alt = tip
  image.draggable = false
  image.style.cursor = 'pointer'
  return image
}
