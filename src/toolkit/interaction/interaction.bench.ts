import { bench, describe } from 'vitest'
import { type AnimatableObject, KroDataAnimationHandler } from '../animation/data-animation.ts'
import { KroAgent } from '../browser/agent.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { KroRect } from '../display/shapes.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroSolidFill } from '../draw/fills.ts'
import { testDrawing } from '../svg/test-drawing.ts'
import { KroEventManager } from './event-manager/event-manager.ts'
import { selectableObject } from './event-manager/test-squares.ts'
import { KroSelectionHandler } from './selection-handler.ts'

KroAgent.getAgent().isTouchDevice = () => true

const COLUMNS = 100

function drawShapes(
  drawing: ReturnType<typeof testDrawing>,
  count: number,
  know: (shape: KroRect, id: string) => void,
) {
  const { context, stage, root } = drawing
  stage.destroyChildren()
  for (let i = 0; i < count; i++) {
    const shape = new KroRect(context, (i % COLUMNS) * 3, Math.floor(i / COLUMNS) * 4, 3, 4)
    shape.setFill(new KroSolidFill('steelblue', 1))
    stage.addChild(shape)
    know(shape, String(i))
  }
  root.getBBox()
}

describe('draw 5,000 shapes that represent objects: at most 1.2 times', () => {
  const drawing = testDrawing('associated')
  const manager = new KroEventManager(drawing.context)
  bench('associated', () => {
    drawShapes(drawing, 5000, (shape, id) => manager.associate(shape, { getId: () => id }))
  })

  const other = testDrawing('weak-map')
  const objects = new WeakMap<KroDisplayable, object>()
  bench('in a WeakMap', () => {
    drawShapes(other, 5000, (shape, id) => objects.set(shape, { getId: () => id }))
  })
})

describe('slide a held finger over 5,000 shapes in 500 moves: at most 2 times', () => {
  const drawing = testDrawing('touched')
  const manager = new KroEventManager(drawing.context)
  manager.setSelectionHandler(new KroSelectionHandler('m'))
  manager.addListeners(drawing.stage)
  drawShapes(drawing, 5000, (shape, id) => manager.associate(shape, selectableObject(id, shape)))
  const target = drawing.root.querySelector('rect')!
  const touchAt = (i: number) => {
    const [clientX, clientY] = [5 + ((i * 7) % 290), 5 + ((i * 3) % 190)]
    return new Touch({ identifier: 0, target, clientX, clientY, pageX: clientX, pageY: clientY })
  }
  const send = (type: string, touch: Touch) => {
    const init = { bubbles: true, cancelable: true, changedTouches: [touch] }
    target.dispatchEvent(new TouchEvent(type, { ...init, touches: type === 'touchend' ? [] : [touch] }))
  }

  bench('an event manager', () => {
    send('touchstart', touchAt(0))
    manager.TouchManager!.startTouchHold()
    for (let i = 1; i <= 500; i++) send('touchmove', touchAt(i))
    manager.TouchManager!.cancelTouchHold()
  })

  const tip = document.createElement('div')
  tip.style.cssText = 'position: absolute; padding: 2px; border: 2px solid black; pointer-events: none'
  document.body.append(tip)
  let hovered: Element | null = null
  const follow = (event: TouchEvent) => {
    const { clientX, clientY } = event.changedTouches[0]!
    const found = document.elementFromPoint(clientX, clientY)
    if (found !== hovered) {
      hovered?.setAttribute('opacity', '1')
      found?.setAttribute('opacity', '0.5')
      hovered = found
    }
    tip.textContent = `Tip of ${clientX}`
    tip.style.left = `${clientX - tip.offsetWidth / 2}px`
    tip.style.top = `${clientY - tip.offsetHeight - 30}px`
    event.preventDefault()
  }
  bench('plain DOM code', () => {
    drawing.root.addEventListener('touchmove', follow, true)
    for (let i = 1; i <= 500; i++) send('touchmove', touchAt(i))
    drawing.root.removeEventListener('touchmove', follow, true)
  })
})

describe('pair old and new objects in reverse order: four times as many in at most five times', () => {
  for (const count of [1000, 4000]) {
    const { context } = testContext()
    const objects = Array.from({ length: count }, (_, id): AnimatableObject => {
      return { getId: () => id, animateUpdate() {}, animateInsert() {}, animateDelete() {} }
    })
    const reversed = objects.toReversed()
    bench(`${count} objects`, () => {
      new KroDataAnimationHandler(context).constructAnimation(objects, reversed)
    })
  }
})
