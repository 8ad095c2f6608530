import type { KroCanvasContext } from '#toolkit'

/** By address. One that fails is forgotten, so that the next request loads it again. */
const pictures = new Map<string, HTMLImageElement>()

/** The drawing is painted again when the last picture that it waits for has come or failed. */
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

/** One that is loading, or has failed, shows nothing. */
export function isLoaded(picture: HTMLImageElement): boolean {
  return picture.complete && picture.naturalWidth > 0
}
