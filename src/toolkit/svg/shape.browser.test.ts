import { afterEach, beforeEach, expect, test } from 'vitest'
import { KroClipPath, KroLinearGradientFill, KroMatrix, KroRect, KroSolidFill } from '#toolkit'
import { clearPage, testDrawing } from './test-drawing.ts'

let drawing: ReturnType<typeof testDrawing>

beforeEach(() => {
  drawing = testDrawing()
})
afterEach(clearPage)

test('a shape with a matrix, a clip path and a child is wrapped, and unwrapped again', () => {
  const { context, stage, markup } = drawing
  const shape = new KroRect(context, 0, 0, 100, 50, 'r1')
  stage.addChild(shape)
  const before = markup()
  const clipPath = new KroClipPath('cp1')
  clipPath.addRect(0, 0, 50, 50)
  shape.setMatrix(new KroMatrix(context, 1, 0, 0, 1, 10, 20))
  shape.setClipPath(clipPath)
  const child = new KroRect(context, 1, 2, 3, 4, 'c')
  shape.addChild(child)
  expect(markup('fill', 'x', 'y', 'width', 'height')).toBe(
    '<g id="r1_outer" clip-path="url(#cp1)">' +
      '<g id="r1_g" transform="matrix(1,0,0,1,10,20)"><rect id="r1"></rect><rect id="c"></rect></g></g>',
  )
  shape.removeChild(child)
  expect(markup('fill', 'x', 'y', 'width', 'height')).toBe(
    '<g id="r1_outer" clip-path="url(#cp1)"><rect id="r1" transform="matrix(1,0,0,1,10,20)"></rect></g>',
  )
  expect(before).toBe('<rect id="r1" fill="none" x="0" y="0" width="100" height="50"></rect>')
})

test('one gradient on two shapes is one definition, gone with its last user', () => {
  const { context, stage, defs } = drawing
  const shapes = [new KroRect(context, 0, 0, 9, 9), new KroRect(context, 9, 0, 9, 9)]
  const gradient = new KroLinearGradientFill(90, ['red', 'blue'])
  for (const shape of shapes) {
    stage.addChild(shape)
    shape.setFill(gradient)
  }
  expect(defs.children).toHaveLength(1)
  const { id } = defs.children[0]!
  expect(drawing.markup('x', 'y', 'width', 'height')).toBe(
    `<rect fill="url(#${id})" fill-opacity="1"></rect>`.repeat(2),
  )
  shapes[0]!.setFill(new KroSolidFill('red'))
  expect(defs.children).toHaveLength(1)
  shapes[1]!.destroy()
  expect(defs.children).toHaveLength(0)
  shapes[0]!.setFill(gradient)
  expect(defs.children[0]!.id).toBe(id)
})
