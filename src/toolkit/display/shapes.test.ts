import { expect, test } from 'vitest'
import { KroRectangle } from '../draw/values.ts'
import { KroCircle, KroImage, KroOval, KroRect } from './shapes.ts'
import { testContext } from './test-back-end.ts'

const { context, calls } = testContext()

test('a derived shape has a platform object of its own kind', () => {
  const oval = new KroOval(context, 1, 2, 3, 4, 'o')
  expect(oval).toBeInstanceOf(KroCircle)
  expect([oval.getCx(), oval.getRy(), oval.getId()]).toEqual([1, 4, 'o'])
  oval.setRadius(5, 6)
  oval.setCenter(7, 8)
  expect([oval.getCx(), oval.getCy(), oval.getRx(), oval.getRy()]).toEqual([7, 8, 5, 6])
})

test('a rectangle takes a box or four numbers, and one radius for round corners', () => {
  const rect = new KroRect(context, 0, 0, 1, 1, 'r')
  const box = () => [rect.getX(), rect.getY(), rect.getWidth(), rect.getHeight()]
  rect.setRect(new KroRectangle(10, 10, 50, 100))
  expect(box()).toEqual([10, 10, 50, 100])
  rect.setRect(1, 2, 3, 4)
  expect(box()).toEqual([1, 2, 3, 4])
  rect.setCornerRadius(6)
  expect(calls.slice(-2)).toEqual(['r.setRx(6)', 'r.setRy(undefined)'])
})

test('an image takes the size that was loaded', () => {
  const image = new KroImage(context, 'a.png', 0, 0)
  image.__setDimensions({ width: 20, height: 10 })
  expect([image.getWidth(), image.getHeight()]).toEqual([20, 10])
})
