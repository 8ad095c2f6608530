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

/** Flips from one element to the next, like the two sides of a card. */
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

/** Fades one element out while the next one fades in. */
export function fade(current: JQuery, next: JQuery): Promise<void> {
  return animate(current, next, {
    classes: 'transitioning-slow face',
    property: 'opacity',
    leaving: ['1', '0'],
    coming: ['0', '1'],
  })
}

interface Motion {
  /** The classes for which the style sheet defines the duration of the motion. */
  classes: string
  property: 'transform' | 'opacity'
  leaving: [start: string, end: string]
  coming: [start: string, end: string]
}

/**
 * Moves both elements at once. Afterwards the leaving one is out of the document, and the next one is "current" and no
 * longer has the styles of the motion.
 */
async function animate(current: JQuery, next: JQuery, motion: Motion): Promise<void> {
  const { classes, property, leaving, coming } = motion
  current.css(property, leaving[0])
  next.css(property, coming[0]).removeClass('new').addClass('showing')
  // Reading the layout applies the start styles, so that the changes that follow are animated.
  next[0]?.getBoundingClientRect()

  current.addClass(classes).css(property, leaving[1])
  next.addClass(classes).css(property, coming[1])
  await waitForMotion(Promise.all([...current.get(), ...next.get()].map(transitionEnd)))

  current.removeClass(`current ${classes}`).addClass('old').remove()
  next.removeClass(`showing ${classes}`).addClass('current').css(property, '')
  // Touches that were queued during the motion still belong to the old element.
  await new Promise(resolve => setTimeout(resolve, 1))
}

/** Waits for the element's own transitions, but not for those of elements inside it. */
async function transitionEnd(element: HTMLElement): Promise<void> {
  await Promise.allSettled(element.getAnimations().map(({ finished }) => finished))
}

function isVertical(direction: Direction): boolean {
  return direction === 'up' || direction === 'down'
}
