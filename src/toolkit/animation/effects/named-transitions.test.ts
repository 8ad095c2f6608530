import { beforeEach, expect, test, vi } from 'vitest'
import type { KroContext } from '../../display/context.ts'
import { KroRect } from '../../display/shapes.ts'
import { KroRectangle } from '../../draw/values.ts'
import { timedContext } from '../test-time.ts'
import { KroBlackBoxAnimationHandler } from './named-transitions.ts'

let context: KroContext

beforeEach(() => {
  context = timedContext()
})

test('every transition ends with the new objects in place, and unknown names do nothing', () => {
  const names = Object.values(KroBlackBoxAnimationHandler).filter(value => typeof value === 'string')
  expect(names).toHaveLength(12)
  const bounds = new KroRectangle(0, 0, 400, 300)
  const box = () => {
    const rect = new KroRect(context, 0, 0, 100, 40)
    context.getStage().addChild(rect)
    rect.setAlpha(1)
    rect.setTranslateX(7)
    return rect
  }
  for (const name of names) {
    const [alone, old, successor] = [box(), box(), box()]
    const enter = KroBlackBoxAnimationHandler.getInAnimation(context, name, [alone, null], bounds, 1)!
    const replace = KroBlackBoxAnimationHandler.getCombinedAnimation(context, name, old, [successor], bounds)!
    const isSlide = name.startsWith('slide') && (name === 'slideToRight' ? -393 : 407)
    if (isSlide)
      expect([alone, old, successor].map(obj => obj.getTranslateX())).toEqual([isSlide, 7, isSlide])
    for (const playable of [enter, replace]) {
      playable.play()
      vi.runAllTimers()
    }
    for (const obj of [alone, successor]) {
      expect([name, obj.getAlpha(), Math.round(obj.getTranslateX()), obj.getScaleX()]).toEqual([
        name,
        1,
        7,
        1,
      ])
    }
  }
  expect(KroBlackBoxAnimationHandler.isSupported('Zoom')).toBe(false)
  expect(KroBlackBoxAnimationHandler.getInAnimation(context, 'none', box(), bounds)).toBeUndefined()
})
