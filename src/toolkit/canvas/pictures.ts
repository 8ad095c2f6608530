import type { KroCanvasContext } from '#toolkit'

/** By address. A picture that fails to load is removed, so that the next request loads it again. */
const pictures = new Map<string, HTMLImageElement>()

/** Returns a picture, which may still be loading. When the last one has loaded or failed, the drawing is repainted. */
export function requestPicture(address: string, context: KroCanvasContext): HTMLImageElement {
  const picture = pictures.get(address) ?? load(address)
  if (!picture.complete) {
    context.incAsyncLoadCount()
    const finish = () => context.decAsyncLoadCount()
    picture.addEventListener('load', finish, { once: true })
    picture.addEventListener('error', finish, { once: true })
  }
  return picture
}

function load(address: string): HTMLImageElement {
  const picture = new Image()
  pictures.set(address, picture)
  picture.addEventListener('error', () => pictures.delete(address))
  picture.src = address
  return picture
}

/** Whether the picture can be drawn, that is, has neither failed nor is still loading. */
export function isLoaded(picture: HTMLImageElement): boolean {
  return picture.complete && picture.naturalWidth > 0
}
