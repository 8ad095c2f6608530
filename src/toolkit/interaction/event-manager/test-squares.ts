import { KroRect } from '../../display/shapes.ts'
import { KroSolidFill } from '../../draw/fills.ts'
import { testDrawing } from '../../svg/test-drawing.ts'
import type { LogicalObject } from '../logical-object.ts'
import { KroSelectionHandler } from '../selection-handler.ts'
import { KroEventManager } from './event-manager.ts'

/** A selectable object with a data tip. The colour and opacity of its shape show its state. */
export function selectableObject(id: string, shape: KroRect, more: LogicalObject = {}): LogicalObject {
  let selected = false
  return {
    getId: () => id,
    getDatatip: () => `Tip of ${id}`,
    isSelectable: () => true,
    isSelected: () => selected,
    setSelected(on: boolean) {
      selected = on
      shape.setFill(new KroSolidFill(on ? 'orange' : 'steelblue'))
    },
    showHoverEffect: () => shape.setAlpha(0.5),
    hideHoverEffect: () => shape.setAlpha(1),
    ...more,
  }
}

/** Returns a test drawing with a background, the squares A, B and C, and all events that its owner has received. */
export function testSquares(more: Record<string, LogicalObject> = {}, callback?: () => void) {
  const drawing = testDrawing()
  const heard: any[] = []
  const manager = new KroEventManager(drawing.context, (event: unknown) => {
    heard.push(event)
    callback?.()
  })
  manager.setSelectionHandler(new KroSelectionHandler('m'))
  manager.addListeners(drawing.stage)
  const add = (x: number, y: number, w: number, h: number, color: string) => {
    const rect = new KroRect(drawing.context, x, y, w, h)
    rect.setFill(new KroSolidFill(color))
    drawing.stage.addChild(rect)
    return rect
  }
  const background = add(0, 0, 300, 200, 'white')
  const squares = ['A', 'B', 'C'].map((id, index) => {
    const square = add(20 + 100 * index, 20, 60, 60, 'steelblue')
    manager.associate(square, selectableObject(id, square, more[id]))
    return square
  })
  return { ...drawing, manager, background, squares, heard }
}
