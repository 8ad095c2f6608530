import { afterEach, expect, test } from 'vitest'
import { clearPage, testDrawing } from '../svg/test-drawing.ts'
import { KroCustomTooltip } from './custom-tooltip.ts'
import { KroCustomTooltipItem } from './custom-tooltip-items.ts'

afterEach(() => {
  document.documentElement.dir = ''
  clearPage()
})

test.each(['ltr', 'rtl'])('the panel encloses all its lines on pages with direction %s', direction => {
  document.documentElement.dir = direction
  const { context, stage, root } = testDrawing()
  const tooltip = new KroCustomTooltip(context)
  tooltip.setTooltipText('Two\nlines')
  tooltip.addMenuItem(new KroCustomTooltipItem(context, 'open', 'Open the details'))
  stage.addChild(tooltip)
  tooltip.Render()
  const texts = [...root.querySelectorAll('text')]
  expect(texts.map(text => text.textContent)).toEqual(['Two', 'lines', 'Open the details'])
  const panel = root.querySelector('rect')!.getBoundingClientRect()
  for (const text of texts) {
    const { left, right } = text.getBoundingClientRect()
    expect([left > panel.left, right < panel.right]).toEqual([true, true])
  }
})

test('a tooltip or menu with a long word is no wider than the window', async () => {
  const long = 'Donaudampfschifffahrtsgesellschaft'.repeat(10)
  const { context, stage, root } = testDrawing()
  const panel = new KroCustomTooltip(context)
  panel.setTooltipText(`A ${long} here`)
  panel.addMenuItem(new KroCustomTooltipItem(context, 'open', long))
  stage.addChild(panel)
  panel.Render()
  expect(panel.getDisplayWidth()).toBeLessThanOrEqual(window.innerWidth)
  const texts = Array.from(root.querySelectorAll('text'), text => text.textContent)
  expect(texts.slice(0, -1).join('').replaceAll(' ', '')).toBe(`A${long}here`)

  context.getTooltipManager().showDatatip(100, 100, long)
  const tip = document.querySelector<HTMLElement>('[id^=_kroTooltip]')!
  expect(tip.getBoundingClientRect().width).toBeLessThanOrEqual(window.innerWidth)
  expect(tip.textContent).toBe(long)
})
