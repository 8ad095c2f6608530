import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { KroContainer, KroGoLink, KroImageLoader, KroRect } from '#toolkit'
import type { KroHtmlRichTooltipManager } from './rich-tooltip.ts'
import { clearPage, testDrawing } from './test-drawing.ts'

let drawing: ReturnType<typeof testDrawing>

beforeEach(() => {
  drawing = testDrawing()
})
afterEach(clearPage)

const picture = (width: number) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="7"/>`)}`

test('the size of an image is loaded once, for all callers', async () => {
  const { context } = drawing
  const [first, second] = [vi.fn(), vi.fn()]
  for (const listener of [first, second, first]) {
    expect(KroImageLoader.loadImage(context, picture(31), listener)).toBeUndefined()
  }
  await vi.waitFor(() => expect(second).toHaveBeenCalledOnce())
  expect(first.mock.calls).toEqual([[{ width: 31, height: 7 }]])
  expect(KroImageLoader.loadImage(context, picture(31), first)).toEqual({ width: 31, height: 7 })
  expect(first).toHaveBeenCalledTimes(2)
})

test('a linked shape is put in a link on top of its parent', () => {
  const { context, stage, markup } = drawing
  const [shape, other] = [new KroRect(context, 0, 0, 1, 1, 's'), new KroContainer(context, 'o')]
  expect(KroGoLink.addLink(context, shape, 'page.html')).toBeUndefined()
  stage.addChild(shape)
  stage.addChild(other)
  const link = KroGoLink.addLink(context, shape, 'page.html', '_blank')!
  expect(KroGoLink.addLink(context, shape, 'other.html')).toBe(shape)
  expect([stage.getChildIndex(link), markup('fill', 'x', 'y', 'width', 'height')]).toEqual([
    1,
    '<g id="o"></g><g id="s_ga"><a xlink:href="page.html" target="_blank"><rect id="s"></rect></a></g>',
  ])
})

test.each(['javascript:alert(1)', ' JAVA\tSCRIPT:alert(1)', 'data:text/html,<script>alert(1)</script>'])(
  '%j is rejected as a destination',
  address => {
    const { context, stage, root } = drawing
    const shape = new KroRect(context)
    stage.addChild(shape)
    KroGoLink.addLink(context, shape, address)
    expect(root.querySelector('a')!.attributes).toHaveLength(0)
  },
)

test('a tooltip has the size of its drawn content', () => {
  const { context } = drawing
  const manager = context.getImplFactory().newRichTooltipManager('rich') as KroHtmlRichTooltipManager
  const tip = document.getElementById('rich')!
  tip.style.position = 'absolute'
  const content = new KroRect(context, 0, 0, 30, 20)
  let size = 0
  const renderable = {
    getRootDisplayable: () => content,
    Render: () => (size = content.getDimensions()!.w),
    getDisplayWidth: () => size,
    getDisplayHeight: () => size,
  }
  manager.showRichElementAtPosition(50, 60, renderable, false, true, 'popup')
  expect([tip.className, tip.style.visibility, tip.style.left, tip.style.pointerEvents]).toEqual([
    'popup',
    'visible',
    '50px',
    'none',
  ])
  expect([tip.querySelector('svg')!.getAttribute('width'), tip.querySelectorAll('rect').length]).toEqual([
    '30',
    1,
  ])
  manager.hideTooltip()
  expect([tip.style.visibility, tip.querySelectorAll('rect').length]).toEqual(['hidden', 0])
})
