/** Creates the picture of a marker on the map of the stand-ins. It reports mouse and touch input by DOM events. */
export function createMarkerImage(picture: string, tip = ''): HTMLImageElement {
  const image = new Image()
  image.src = picture
  image.title = tip
  image.alt = tip
  image.draggable = false
  image.style.cursor = 'pointer'
  return image
}
