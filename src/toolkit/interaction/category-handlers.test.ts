import { expect, test } from 'vitest'
import { KroRect } from '../display/shapes.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroCategoryRolloverEvent, KroHideShowCategoryEvent } from '../events/component-events.ts'
import { KroCategoryRolloverHandler, KroHideShowCategoryHandler } from './category-handlers.ts'

test('a category dims the objects of the others, and hides its own', () => {
  const { context } = testContext()
  const shapes = [1, 2, 3].map(() => new KroRect(context))
  const show = () => {
    for (const shape of shapes) {
      shape.setAlpha(0.9)
      shape.setVisible(true)
    }
  }
  const peer = (index: number, ...categories: string[]) => ({
    getDisplayables: () => [shapes[index]!],
    getCategories: () => categories,
  })
  const objects = [
    peer(0, 'north', 'shoes'),
    undefined,
    peer(1, 'south'),
    { getDisplayables: () => [shapes[2]!] },
  ]
  const { TYPE_OVER, TYPE_OUT } = KroCategoryRolloverEvent
  const { TYPE_HIDE, TYPE_SHOW } = KroHideShowCategoryEvent
  const rollOver = (type: string, alpha?: number) => {
    show()
    KroCategoryRolloverHandler.processEvent(new KroCategoryRolloverEvent(type, 'shoes'), objects, alpha)
    return shapes.map(shape => shape.getAlpha())
  }
  const hide = (type: string) => {
    KroHideShowCategoryHandler.processEvent(new KroHideShowCategoryEvent(type, 'shoes'), objects)
    return shapes.map(shape => shape.getVisible())
  }
  expect(rollOver(TYPE_OVER)).toEqual([0.9, 0.35, 0.9])
  expect(rollOver(TYPE_OVER, 0.1)).toEqual([0.9, 0.1, 0.9])
  expect(rollOver(TYPE_OVER, 0)).toEqual([0.9, 0.35, 0.9])
  expect(rollOver(TYPE_OUT)).toEqual([0.9, 1, 0.9])
  expect(hide(TYPE_HIDE)).toEqual([false, true, true])
  expect(hide(TYPE_SHOW)).toEqual([true, true, true])
})
