import { expect, test } from 'vitest'
import { KroRectangle } from '../draw/values.ts'
import { KroContainer } from './container.ts'
import { KroDisplayableUtils } from './displayable-utils.ts'
import { KroRect } from './shapes.ts'
import { testContext } from './test-back-end.ts'

test('a measured object returns to its position', () => {
  const { context, calls } = testContext()
  const parent = new KroContainer(context)
  const [a, b, c] = ['a', 'b', 'c'].map(id => new KroRect(context, 1, 2, 3, 4, id))
  for (const child of [a, b, c]) parent.addChild(child)
  expect(KroDisplayableUtils._getDimForced(undefined, b!)).toBeUndefined()
  expect(KroDisplayableUtils._getDimForced(context, b!)).toEqual(new KroRectangle(1, 2, 3, 4))
  expect(parent._getChildren()).toEqual([a, b, c])
  expect(context.getStage().getNumChildren()).toBe(0)
  calls.length = 0
  KroDisplayableUtils._getDimForced(context, b!)
  expect(calls).toEqual([])
})

test('an empty box is not cached', () => {
  const { context } = testContext()
  const group = new KroContainer(context)
  KroDisplayableUtils._getDimForced(context, group)
  group.addChild(new KroRect(context, 0, 0, 5, 5))
  expect(KroDisplayableUtils._getDimForced(context, group)!.w).toBe(5)
})
