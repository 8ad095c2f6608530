import { expect, test, vi } from 'vitest'
import { KroRect } from '../display/shapes.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroDragSource } from './drag-and-drop.ts'

test('the page learns what is dragged, and where the pointer is in the drag image', () => {
  const { context } = testContext()
  const hideTooltip = vi.fn()
  Object.assign(context.getImplFactory(), { newTooltipManager: () => ({ hideTooltip }) })
  const bar = new KroRect(context, 100, 50, 40, 20)
  context.getStage().addChild(bar)
  const obj = {
    isDragAvailable: () => 'chart',
    getDragTransferable: () => ['row 7'],
    getDragFeedback: () => bar,
  }
  const source = new KroDragSource(context)

  source.setDragCandidate({ getDragTransferable: () => [] })
  expect([source.isDragAvailable([]), source.getDragTransferable(1, 2)]).toEqual([undefined, undefined])
  source.setDragCandidate(obj)
  expect([source.isDragAvailable([]), source.getDragOffset(110, 60)]).toEqual(['chart', undefined])
  expect(source.getDragTransferable(110, 60)).toEqual(['row 7'])
  expect(source.getDragOffset(110, 60)).toMatchObject({ x: 12, y: 12 })
  expect([source.getDragObject(), source.getDragCoords()]).toMatchObject([obj, { x: 110, y: 60 }])
  expect(hideTooltip).toHaveBeenCalledTimes(2)
  source.dragDropEnd()
  expect([source.getDragCandidate(), source.getDragObject()]).toEqual([undefined, undefined])
})
