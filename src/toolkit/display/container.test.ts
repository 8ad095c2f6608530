import { beforeEach, expect, test, vi } from 'vitest'
import { KroSolidFill } from '../draw/fills.ts'
import { KroSolidStroke } from '../draw/strokes.ts'
import { KroContainer } from './container.ts'
import type { KroContext } from './context.ts'
import { KroRect } from './shapes.ts'
import { testContext } from './test-back-end.ts'

let context: KroContext
let calls: string[]
let box: KroContainer
let [a, b, c]: KroContainer[] = []

beforeEach(() => {
  ;({ context, calls } = testContext())
  box = new KroContainer(context, 'box')
  ;[a, b, c] = ['a', 'b', 'c'].map(id => new KroContainer(context, id))
})

const ids = (container: KroContainer) =>
  container
    ._getChildren()
    ?.map(child => child.getId())
    .join('')

function fill() {
  for (const child of [a, b, c]) box.addChild(child)
  calls.length = 0
}

test('a child leaves its old parent before it is added to the new one', () => {
  const other = new KroContainer(context, 'other')
  other.addChild(a)
  box.addChild(a)
  expect(calls).toEqual(['other.addChild(a)', 'other.removeChild(a)', 'box.addChild(a)'])
  expect([ids(other), ids(box), a!.getParent()]).toEqual([undefined, 'a', box])
})

test('a container that is initialised again keeps its position and its children, but no listeners', () => {
  box.addChild(a)
  a!.addChild(b)
  const heard = vi.fn()
  a!.addEventListener('click', heard)
  a!.Init(context)
  a!.FireListener({ type: 'click' })
  expect([a!.getParent(), ids(a!), heard.mock.calls]).toEqual([box, 'b', []])
})

test('adding an only child again keeps it', () => {
  box.addChild(a)
  box.addChild(a)
  expect([ids(box), box.getNumChildren()]).toEqual(['a', 1])
})

test('the back end is told of a change before the list of children changes', () => {
  const counts: number[] = []
  const count = () => {
    counts.push(box.getNumChildren())
  }
  vi.spyOn(box.getImpl(), 'addChild').mockImplementation(count)
  vi.spyOn(box.getImpl(), 'removeChild').mockImplementation(count)
  box.addChild(a)
  box.removeChild(a!)
  expect(counts).toEqual([0, 1])
})

test.each([
  ['a', 2, 'bca'],
  ['c', 0, 'cab'],
  ['a', 3, 'bca'],
  ['a', 4, 'abc'],
])('%s moved to %s', (id, index, order) => {
  fill()
  box.addChildAt(
    [a, b, c].find(child => child!.getId() === id),
    index,
  )
  expect(ids(box)).toBe(order)
})

test('siblings are found, and objects that are no children are ignored', () => {
  fill()
  const stranger = new KroContainer(context, 'd')
  expect([box.getChildBefore(a!), box.getChildAfter(a!), box.getChildAfter(c!)]).toEqual([
    undefined,
    b,
    undefined,
  ])
  expect([box.getChildBefore(stranger), box.getChildAfter(stranger)]).toEqual([undefined, undefined])
  box.removeChild(stranger)
  box.addChild(undefined)
  expect(box.removeChildAt(3)).toBeUndefined()
  expect([ids(box), calls]).toEqual(['abc', []])
})

test('two children can be swapped', () => {
  fill()
  box.swap(a!, c!)
  expect([ids(box), calls]).toEqual(['cba', ['box.swap(a,c)']])
})

test('all children are removed, the first one first', () => {
  fill()
  box.removeChildren()
  expect(calls).toEqual(['box.removeChild(a)', 'box.removeChild(b)', 'box.removeChild(c)'])
  expect([box.getNumChildren(), box._getChildren(), a!.getParent()]).toEqual([0, undefined, undefined])
})

test('descendants are included on request', () => {
  box.addChild(a)
  a!.addChild(b)
  expect([box.contains(b!), box.contains(b!, true), box.contains(box, true)]).toEqual([false, true, false])
  box.addChild(c)
  const walk = box.getIterator(true)
  expect([walk.getNext(), walk.getNext(), walk.getNext(), walk.getNext()]).toEqual([a, b, c, undefined])
})

test('a paint is locked once the first shape uses it, and can be shared', () => {
  const [first, second] = [new KroRect(context), new KroRect(context)]
  const paint = new KroSolidFill('red')
  const wasLocked: boolean[] = []
  for (const shape of [first, second]) {
    const setFill = vi.spyOn(shape.getImpl(), 'setFill')
    setFill.mockImplementation(fill => {
      wasLocked.push(fill!.isLocked())
    })
    shape.setFill(paint)
  }
  expect(wasLocked).toEqual([false, true])
})

test('a destroyed shape releases its paints and those of its children, and keeps its position', () => {
  const [shape, child] = [new KroRect(context), new KroRect(context)]
  shape.addChild(child)
  child.setFill(new KroSolidFill('red'))
  shape.setStroke(new KroSolidStroke('red'))
  shape.destroy()
  expect([shape.getStroke(), child.getFill(), shape.getNumChildren()]).toEqual([undefined, undefined, 1])
})

test('destroyed children are removed and release their paints', () => {
  const [shape, child] = [new KroRect(context), new KroRect(context)]
  box.addChild(shape)
  shape.addChild(child)
  child.setFill(new KroSolidFill('red'))
  box.destroyChildren()
  expect([box.getNumChildren(), shape.getParent(), child.getFill()]).toEqual([0, undefined, undefined])
})

test('a copy is empty when the back end cannot copy', () => {
  const copy = box.createCopy()
  expect([copy.getId(), copy.getNumChildren()]).toEqual(['clonedContainer', 0])
})
