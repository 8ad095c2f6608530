import { expect, test } from 'vitest'
import { KroContainer } from '../display/container.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { KroArc, KroCircle, KroLine, KroOval, KroPath, KroPolygon, KroRect } from '../display/shapes.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroPathUtils } from '../draw/path.ts'
import { KroSolidStroke } from '../draw/strokes.ts'
import { KroRectangle } from '../draw/values.ts'
import { KroObjDimUtils } from './bounds.ts'

const { context } = testContext()

/** Lets an object measure itself by its geometry, as in the canvas back end. */
function drawn<T extends KroDisplayable>(obj: T): T {
  const impl: any = Object.assign(obj.getImpl(), {
    getObj: () => obj,
    getCommands: () => KroPathUtils.createPathArray(impl.getCmds()),
    getDimensions: () => KroObjDimUtils.getDimensions(impl),
  })
  return obj
}

function boxOf(obj: KroDisplayable): number[] {
  const { x, y, w, h } = obj.getDimensions()!
  return [x, y, w, h].map(value => Math.round(value * 1000) / 1000)
}

function group(...children: KroDisplayable[]): KroContainer {
  const container = drawn(new KroContainer(context))
  for (const child of children) container.addChild(child)
  return container
}

test.each([
  ['a line', new KroLine(context, 10, 20, 4, 2), [4, 2, 6, 18]],
  ['a rectangle', new KroRect(context, 1, 2, 3, 4), [1, 2, 3, 4]],
  ['a circle', new KroCircle(context, 10, 10, 5), [5, 5, 10, 10]],
  ['an oval', new KroOval(context, 50, 40, 20, 10), [30, 30, 40, 20]],
  ['an arc', new KroArc(context, 50, 40, 20, 10, 0, 45, 'PIE'), [30, 30, 40, 20]],
  ['a polygon', new KroPolygon(context, [5, 5, -5, 0, 0, 9]), [-5, 0, 10, 9]],
  ['a path', new KroPath(context, 'M 1 1 L 5 9'), [1, 1, 4, 8]],
  ['an empty container', new KroContainer(context), [0, 0, 0, 0]],
])('the box of %s', (_, obj, expected) => {
  expect(boxOf(drawn(obj))).toEqual(expected)
})

test('the box of a container includes its transformed children', () => {
  const turned = drawn(new KroRect(context, 10, 0, 20, 5))
  turned.setRotation(Math.PI / 2)
  expect(boxOf(group(turned))).toEqual([-5, 10, 5, 20])

  const level = drawn(new KroLine(context, 0, 0, 50, 0))
  level.setTranslateY(30)
  const parent = group(group(), level, turned)
  expect(boxOf(parent)).toEqual([-5, 10, 55, 20])
  expect(boxOf(parent)).toEqual([-5, 10, 55, 20])
})

test('half of the stroke lies outside the shape', () => {
  const rect = drawn(new KroRect(context, 10, 10, 10, 10))
  rect.setStroke(new KroSolidStroke('red', 1, 2))
  const impl = group(rect).getImpl() as any
  expect(KroObjDimUtils.getDimensionsWithStroke(impl)).toEqual(new KroRectangle(9, 9, 12, 12))
  expect(KroObjDimUtils.getDimensions(impl)).toEqual(new KroRectangle(10, 10, 10, 10))
})
