import { waitForMotion } from '#page'

export type Direction = 'left' | 'right' | 'up' | 'down'

/** Moves one element out to a side and the next one in behind it. */
export function slide(current: JQuery, next: JQuery, direction: Direction): Promise<void> {
  const move = isVertical(direction) ? 'translateY' : 'translateX'
  const from = direction === 'left' || direction === 'up' ? 100 : -100
  return animate(current, next, {
    classes: 'transitioning',
    property: 'transform',
    leaving: [`${move}(0)`, `${move}(${-from}%)`],
    coming: [`${move}(${from}%)`, `${move}(0)`],
  })
}

/** Turns one element away and the next one to the front, as two sides of a card. */
export function flip(current: JQuery, next: JQuery, direction: Direction): Promise<void> {
  const turn = isVertical(direction) ? 'rotateX' : 'rotateY'
  const from = direction === 'left' || direction === 'down' ? 180 : -180
  return animate(current, next, {
    classes: 'transitioning-slow face',
    property: 'transform',
    leaving: [`${turn}(0deg)`, `${turn}(${-from}deg)`],
    coming: [`${turn}(${from}deg)`, `${turn}(0deg)`],
  })
}

/** Has one element show through the other. */
export function fade(current: JQuery, next: JQuery): Promise<void> {
  return animate(current, next, {
    classes: 'transitioning-slow face',
    property: 'opacity',
    leaving: ['1', '0'],
    coming: ['0', '1'],
  })
}

interface Motion {
  /** The style sheet says by them how long the motion takes. */
  classes: string
  property: 'transform' | 'opacity'
  leaving: [start: string, end: string]
  coming: [start: string, end: string]
}

/** The element that leaves is out of the document in the end, the next one is "current" and has given up its place in the motion. */
async function animate(current: JQuery, next: JQuery, motion: Motion): Promise<void> {
  const { classes, property, leaving, coming } = motion
  current.css(property, leaving[0])
  next.css(property, coming[0]).removeClass('new').addClass('showing')
  // What is set from here on is a change of what has been there.
  next[0]?.getBoundingClientRect()

  current.addClass(classes).css(property, leaving[1])
  next.addClass(classes).css(property, coming[1])
  await waitForMotion(Promise.all([...current.get(), ...next.get()].map(transitionEnd)))

  current.removeClass(`current ${classes}`).addClass('old').remove()
  next.removeClass(`showing ${classes}`).addClass('current').css(property, '')
  // Touches that have waited for the end still belong to what is gone.
  await new Promise(resolve => setTimeout(resolve, 1))
}

/** Waits for the element's own transitions. Those of elements inside do not count. */
async function transitionEnd(element: HTMLElement): Promise<void> {
  await Promise.allSettled(element.getAnimations().map(({ finished }) => finished))
}

function isVertical(direction: Direction): boolean {
  return direction === 'up' || direction === 'down'
}
