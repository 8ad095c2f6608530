import type { Locator, Page } from 'playwright-core'

export interface Place {
  x: number
  y: number
}

/**
 * Creates a finger for more than a tap. The browser scrolls and cancels its touches as it does for a user. Timestamps,
 * in seconds, determine how fast it moves. Without them it is as fast as the test.
 */
export async function createFinger(page: Page) {
  const session = await page.context().newCDPSession(page)
  type Touch = 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel'
  const touch = (type: Touch, touchPoints: Place[], timestamp?: number) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp })
  return {
    press: (place: Place, timestamp?: number) => touch('touchStart', [place], timestamp),
    move: (place: Place, timestamp?: number) => touch('touchMove', [place], timestamp),
    lift: (timestamp?: number) => touch('touchEnd', [], timestamp),
    cancel: () => touch('touchCancel', []),
  }
}

export async function middleOf(element: Locator): Promise<Place> {
  const { x, y, width, height } = (await element.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}
