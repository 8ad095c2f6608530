import { afterEach, expect, test, vi } from 'vitest'
import '#chart'
import { KroAgent } from '#toolkit'
import { finger } from '../../page/gestures/test-support.ts'
import { clearPage, testDrawing } from '../svg/test-drawing.ts'
import { KroSparkChart } from './index.ts'
import type { SparkItem } from './options.ts'

afterEach(() => {
  vi.restoreAllMocks()
  clearPage()
})

test('holding a finger anywhere on the chart shows its latest tooltip', async () => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  const { context, stage } = testDrawing()
  const chart = KroSparkChart.newInstance(context)
  stage.addChild(chart)
  const tip = () => document.querySelector<HTMLElement>('[id^=_kroTooltip]')
  const rest = async () => {
    await finger.press({ x: 20, y: 5 })
    await expect.poll(() => tip()?.style.visibility).toBe('visible')
    await finger.lift()
    return tip()!.textContent
  }
  chart.render({ items: [5, 3, 8], tooltip: 'Orders' }, 150, 40)
  expect(await rest()).toBe('Orders')
  await expect.poll(() => tip()!.style.visibility).toBe('hidden')
  chart.render({ items: [5, 3, 8], tooltip: 'Visits' }, 150, 40)
  expect(await rest()).toBe('Visits')
})

test('a discarded chart leaves no SVG definitions behind', () => {
  const { context, stage, defs } = testDrawing()
  const chart = KroSparkChart.newInstance(context, undefined, undefined, { type: 'area' })
  stage.addChild(chart)
  chart.render({ items: [5, 3, 8] }, 150, 40)
  expect(defs.innerHTML).not.toBe('')
  chart.discard()
  expect(defs.innerHTML).toBe('')
})

test('floating bars begin at their floors, with and without dates', () => {
  const draw = (items: SparkItem[]) => {
    const { context, stage, root } = testDrawing()
    const chart = KroSparkChart.newInstance(context, undefined, undefined, { type: 'floatingBar' })
    stage.addChild(chart)
    chart.render({ items }, 150, 40)
    const bars = Array.from(root.querySelectorAll('polygon'), bar => bar.getBBox())
    return bars.map(({ y, height }) => [Math.round(y), Math.round(height)])
  }
  const items = [
    { value: 5, floatValue: 9 },
    { value: 4, floatValue: 2 },
  ]
  const bars = draw(items)
  expect(bars).toHaveLength(4)
  expect(draw(items.map((item, day) => ({ ...item, date: day * 86_400_000 })))).toEqual(bars)
})
