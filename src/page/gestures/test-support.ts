import { cdp } from 'vitest/browser'

/** A position in the window. An element stands for its centre. */
type Place = Element | { x: number; y: number }

/**
 * A finger and a mouse for browser tests. The browser treats them like a user's: it scrolls, clicks and cancels
 * touches.
 */
export const finger = {
  /** Takes one position for each finger. */
  press: (...places: Place[]) => touch('touchStart', ...places),
  move: (...places: Place[]) => touch('touchMove', ...places),
  lift: () => touch('touchEnd'),
  /** The system takes over the touch. */
  cancel: () => touch('touchCancel'),
  async tap(place: Place): Promise<void> {
    await finger.press(place)
    await finger.lift()
  },
}

/** `clickCount` is the number of clicks in a row; `modifiers` are the keys held down, where 2 is Control. */
interface Click {
  clickCount?: number
  modifiers?: number
}

export const mouse = {
  press: (place: Place, more?: Click) => click('mousePressed', place, more),
  move: (place: Place, more?: Click) => click('mouseMoved', place, more),
  lift: (place: Place, more?: Click) => click('mouseReleased', place, more),
  async click(place: Place, more?: Click): Promise<void> {
    await mouse.press(place, more)
    await mouse.lift(place, more)
  },
  /** A negative `deltaY` scrolls up. One notch of the wheel is 120. */
  turnWheel: (place: Place, deltaY: number) =>
    send('Input.dispatchMouseEvent', { type: 'mouseWheel', ...onScreen(place), deltaX: 0, deltaY }),
}

function touch(type: string, ...places: Place[]): Promise<unknown> {
  const touchPoints = places.map((place, id) => ({ ...onScreen(place), id }))
  return send('Input.dispatchTouchEvent', { type, touchPoints })
}

function click(type: string, place: Place, more?: Click): Promise<unknown> {
  return send('Input.dispatchMouseEvent', {
    type,
    ...onScreen(place),
    button: 'left',
    buttons: 1,
    clickCount: 1,
    ...more,
  })
}

function send(method: string, params: object): Promise<unknown> {
  return (cdp() as any).send(method, params)
}

/** Converts a position to the browser's window: tests run in a frame that may be scaled to fit. */
function onScreen(place: Place): { x: number; y: number } {
  const frame = window.frameElement!.getBoundingClientRect()
  const scale = frame.width / window.innerWidth
  const box = place instanceof Element ? place.getBoundingClientRect() : undefined
  const { x, y } = box
    ? { x: box.x + box.width / 2, y: box.y + box.height / 2 }
    : (place as { x: number; y: number })
  return { x: frame.x + x * scale, y: frame.y + y * scale }
}
