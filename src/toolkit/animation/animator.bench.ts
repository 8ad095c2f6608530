import { bench, describe } from 'vitest'
import { testContext } from '../display/test-back-end.ts'
import { KroAnimator } from './animator.ts'

/** Ten times as many animators should take less than fifteen times as long. */
describe('play animators, move them for ten ticks, and stop them', () => {
  for (const count of [1000, 10_000]) {
    const { context } = testContext()
    const scheduler = context.getScheduler()
    const dots = Array.from({ length: count }, () => new Dot())

    bench(`${count} animators`, () => {
      const animators = dots.map(dot => {
        const animator = new KroAnimator(context, 60)
        animator.addProp(KroAnimator.TYPE_NUMBER, dot, dot.getX, dot.setX, 100)
        animator.play()
        return animator
      })
      for (let tick = 0; tick < 10; tick++) scheduler.HandleTimer()
      for (const animator of animators) animator.stop()
    })
  }
})

class Dot {
  x = 0

  getX(): number {
    return this.x
  }

  setX(x: number): void {
    this.x = x
  }
}
