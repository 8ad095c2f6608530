import { expect, test } from 'vitest'
import { KroMatrix, KroPoint, KroRectangle } from './values.ts'

const numbers = (m: KroMatrix) => [m.getA(), m.getB(), m.getC(), m.getD(), m.getTx(), m.getTy()]
const closeTo = (values: number[]) => values.map(value => expect.closeTo(value, 9))

test('operations are applied after the existing transform', () => {
  const matrix = new KroMatrix()
  matrix.translate(10, 20)
  matrix.scale(2, 3)
  expect(numbers(matrix)).toEqual([2, 0, 0, 3, 20, 60])
  expect(matrix.transformPoint(new KroPoint(1, 1))).toEqual(new KroPoint(22, 63))

  const child = new KroMatrix()
  child.scale(2, 2)
  child.concat(new KroMatrix(undefined, 1, 0, 0, 1, 5, 0))
  expect(child.transformPoint(new KroPoint(1, 1))).toEqual(new KroPoint(7, 2))
})

test('a positive rotation turns x towards y', () => {
  const matrix = new KroMatrix()
  matrix.rotate(Math.PI / 2)
  expect(numbers(matrix)).toEqual(closeTo([0, -1, 1, 0, 0, 0]))
})

test('the inverse undoes the matrix', () => {
  const matrix = new KroMatrix(undefined, 1, 2, 3, 4, 5, 6)
  const product = matrix.clone()
  product.invert()
  product.concat(matrix)
  expect(numbers(product)).toEqual(closeTo([1, 0, 0, 1, 0, 0]))
})

test('a matrix can be recomposed from its parts', () => {
  const matrix = new KroMatrix(undefined, 1, 2, 3, 4, 5, 6)
  const parts = matrix._decompose()!
  expect(parts).toEqual(closeTo([5, 6, 1.2490457724, -1.4288992722, 3.1622776602, -0.632455532]))
  const copy = new KroMatrix()
  copy._recompose(parts)
  expect(numbers(copy)).toEqual(closeTo([1, 2, 3, 4, 5, 6]))
})

test('a mirrored matrix can be recomposed, but one with a scale of 0 has no parts', () => {
  const mirrored = new KroMatrix(undefined, -1)
  expect(mirrored._decompose()).toEqual(closeTo([0, 0, Math.PI, 0, 1, -1]))
  const copy = new KroMatrix()
  copy._recompose(mirrored._decompose()!)
  expect(numbers(copy)).toEqual(closeTo([-1, 0, 0, 1, 0, 0]))
  expect(new KroMatrix(undefined, 0)._decompose()).toBeUndefined()
})

test('a locked matrix does not change, its copy does', () => {
  const matrix = new KroMatrix(undefined, 2)
  matrix.__lock()
  matrix.translate(1, 1)
  matrix.invert()
  matrix._recompose([1, 1, 1, 1, 1, 1])
  expect(numbers(matrix)).toEqual([2, 0, 0, 1, 0, 0])
  const copy = matrix.clone()
  expect(copy.equals(matrix)).toBe(true)
  copy.translate(1, 1)
  expect(numbers(copy)).toEqual([2, 0, 0, 1, 1, 1])
})

test('an empty box adds nothing to a union', () => {
  const box = new KroRectangle(0, 0, 10, 10)
  const empty = new KroRectangle(50, 50, 0, 10)
  expect(box.getUnion(new KroRectangle(5, -5, 10, 10))).toEqual(new KroRectangle(0, -5, 15, 15))
  expect(box.getUnion(empty)).toEqual(box)
  expect(empty.getUnion(box)).toEqual(box)
  expect(empty.getUnion(new KroRectangle())).toEqual(empty)
})

test('a box grows to include a point', () => {
  const box = new KroRectangle()
  box.grow(5, 7)
  box.grow(-1, 3)
  expect(box).toEqual(new KroRectangle(-1, 0, 6, 7))
})

test('the edges are part of a box', () => {
  const box = new KroRectangle(0, 0, 10, 10)
  expect(box.containsPoint(10, 10)).toBe(true)
  expect(box.containsPoint(10.5, 10)).toBe(false)
  expect(box.intersects(new KroRectangle(10, 10, 5, 5))).toBe(true)
  expect(box.intersects(new KroRectangle(10.5, 0, 5, 5))).toBe(false)
  expect(box.intersects(new KroRectangle(5, 5, 0, 5))).toBe(false)
  expect(KroRectangle.create([1, 2])).toEqual(new KroRectangle(1, 2, 0, 0))
})
