import { expect } from 'vitest'
import { test } from './harness.ts'
import { expectNothingLeft } from './memory.ts'

declare const KroSvgUtils: any
declare const KroSvgContext: any
declare const KroContainer: any
declare const KroAxis: any
declare const KroLegend: any
declare const KroStatusMeterGauge: any
declare const KroSparkChart: any
declare const KroRect: any
declare const KroText: any
declare const KroLinearGradientFill: any
declare const KroClipPath: any
declare const KroShadow: any

test('the page of the drawing toolkit shows every example', async ({ tablet }) => {
  await tablet.goto('drawing.html')
  const pictures = tablet.locator('.picture svg')
  expect(await pictures.count()).toBeGreaterThan(6)
  for (const picture of await pictures.all()) {
    expect(await picture.locator('> g > *').count()).toBeGreaterThan(0)
  }
  const marker = tablet.locator('article', { hasText: 'can be selected' }).locator('svg > g > *').first()
  await marker.click()
  await tablet.waitForFunction(elem => elem!.hasAttribute('filter'), await marker.elementHandle())
})

test('a tip appears beside its object, on top of the page', async ({ tablet }) => {
  await tablet.goto('drawing.html')
  const box = await tablet.evaluate(() => {
    const context = new KroSvgContext(document.querySelector('.picture svg'), 'chart')
    const manager = context.getTooltipManager()
    manager.showDatatip(200, 100, 'Shoes: 12', 'red')
    const { left, bottom, width } = manager.getTooltipElem().getBoundingClientRect()
    return { left, bottom, width }
  })
  expect(box).toEqual({ left: 212, bottom: 88, width: expect.any(Number) })
  expect(box.width).toBeLessThan(80)
})

test('drawing again leaves nothing behind', async ({ tablet }) => {
  await tablet.goto('drawing.html')
  await tablet.evaluate(() => {
    document.body.replaceChildren(KroSvgUtils.createSvgDocument())
    const context = new KroSvgContext(document.querySelector('svg'), 'chart')
    const chart = new KroContainer(context)
    context.getStage().addChild(chart)
    const draw = () => {
      chart.destroyChildren()
      for (let i = 0; i < 2; i++) {
        const bar = new KroRect(context, 20 * i, 0, 10, 50)
        chart.addChild(bar)
        bar.setFill(new KroLinearGradientFill(90, ['red', 'blue']))
        bar.addDrawEffect(new KroShadow())
        bar.addEventListener('click', () => bar)
        const clipPath = new KroClipPath(`clip${Math.random()}`)
        clipPath.addRect(0, 0, 90, 90)
        bar.setClipPath(clipPath)
        const label = new KroText(context, 'A long label', 0, 60)
        chart.addChild(label)
        label.setMaxWidth(30)
      }
    }
    Object.assign(window, { draw })
  })
  await expectNothingLeft(tablet, 900)
})

test('axes and legends leave nothing behind', async ({ tablet }) => {
  await tablet.goto('drawing.html')
  await tablet.evaluate(() => {
    document.body.replaceChildren(KroSvgUtils.createSvgDocument())
    const context = new KroSvgContext(document.querySelector('svg'), 'chart')
    const stage = context.getStage()
    const groups = ['A long name', 'Another long name', 'C']
    const items = groups.map(text => ({ id: text, text, pattern: 'sDUL', borderColor: 'red' }))
    const axis = KroAxis.newInstance(context, null, null, { position: 'left' })
    stage.addChild(axis)
    let legend: any
    const draw = () => {
      axis.Init(context, null, null, { position: 'left' })
      axis.getPreferredSize({ groups }, 60, 100)
      axis.render({ groups, title: 'A title' }, 60, 100)
      legend?.destroy()
      if (legend) stage.removeChild(legend)
      const options = { orientation: 'vertical', scrolling: 'asNeeded', rolloverBehavior: 'dim' }
      legend = KroLegend.newInstance(context, null, null, options)
      stage.addChild(legend)
      legend.render({ sections: [{ items: [...items, ...items] }] }, 80, 60)
    }
    Object.assign(window, { draw })
  })
  await expectNothingLeft(tablet, 900)
})

test('neither new values nor new gauges and spark charts leave anything behind', async ({ phone }) => {
  await phone.goto('drawing.html')
  await phone.evaluate(() => {
    const add = (Component: any, options: object) => {
      const root = KroSvgUtils.createSvgDocument()
      document.body.append(root)
      const context = new KroSvgContext(root)
      const component = Component.newInstance(context, null, null, options)
      context.getStage().addChild(component)
      return component
    }
    document.body.replaceChildren()
    const options = { readOnly: false, labelDisplay: 'on', animationOnDataChange: 'alphaFade' }
    const data = { minValue: 0, maxValue: 9, tooltip: 'A tip', items: [1, 3, 2] }
    const lasting = add(KroStatusMeterGauge, options)
    let value = 0
    const draw = () => {
      value = (value + 1) % 9
      lasting.render({ ...data, value }, 90, 40)
      for (const Component of [KroStatusMeterGauge, KroSparkChart]) {
        const component = add(Component, options)
        component.render({ ...data, value }, 90, 40)
        component.destroy()
        component.getContext()._root.remove()
      }
    }
    // The browser takes a while to compile so much code.
    for (let i = 0; i < 500; i++) draw()
    Object.assign(window, { draw })
  })
  await expectNothingLeft(phone, 900)
})
