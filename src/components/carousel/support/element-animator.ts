import { motionTime } from '#page'

/** An element that moves from these styles to its own ones. */
export interface Move {
  element: HTMLElement
  from: Keyframe
}

/** Slow, fast, slow. */
const EASING = 'cubic-bezier(0.37, 0, 0.63, 1)'

/** Moves, resizes and fades elements together. */
export class ZovNylElementAnimator {
  readonly #animations: Animation[]

  constructor(moves: readonly Move[], time: number, done: () => void) {
    const duration = motionTime(time)
    this.#animations = moves.map(({ element, from }) =>
      element.animate([{ ...from, offset: 0 }], { duration, easing: EASING }),
    )
    this.#animations.at(-1)?.addEventListener('finish', done)
  }

  /** Cancels all animations, without calling `done`. */
  stop(): void {
    for (const animation of this.#animations) animation.cancel()
  }
}
