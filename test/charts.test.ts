import { expect } from 'vitest'
import { test } from './harness.ts'
import { expectNothingLeft } from './memory.ts'

declare const KroSvgUtils: any
declare const KroSvgContext: any
declare const KroEventManager: any
declare const KroChart: any

test('new data leave nothing of the old drawing behind, nor anyone who still hears keys', async ({
  tablet,
}) => {
  await tablet.goto('charts.html')
  await tablet.evaluate(() => {
    let heard = 0
    KroEventManager.prototype.OnKeyDown = () => heard++
    document.body.replaceChildren(KroSvgUtils.createSvgDocument())
    const context = new KroSvgContext(document.querySelector('svg'), 'chart')
    const options = { chart: { dataSelection: 'multiple', rolloverBehavior: 'dim' } }
    const chart = KroChart.newInstance(context, null, null, options)
    context.getStage().addChild(chart)
    const dataOf = (seriesCount: number) => ({
      timeAxisType: 'enabled',
      groups: [1.7e12, 1.8e12],
      series: Array.from({ length: seriesCount }, (_, s) => ({
        name: `Series ${s}`,
        data: [s, { y: 5, id: s }],
      })),
      selection: [{ id: 1 }],
    })
    const sets = [dataOf(2), dataOf(3)]
    const draw = () => {
      chart.render(sets[0], 400, 300)
      sets.reverse()
    }
    const countHearers = () => {
      heard = 0
      document.body.dispatchEvent(new KeyboardEvent('keydown'))
      return heard
    }
    Object.assign(window, { draw, countHearers })
  })
  const countHearers = () => tablet.evaluate(() => (window as any).countHearers())
  await tablet.evaluate(() => (window as any).draw())
  const first = await countHearers()
  expect(first).toBeGreaterThan(0)
  await expectNothingLeft(tablet, 200)
  expect(await countHearers()).toBe(first)
})
