import { afterEach, expect, test } from 'vitest'
import { clearPage, testDrawing } from '../svg/test-drawing.ts'
import { type GaugeData, KroLedGauge } from './index.ts'

afterEach(clearPage)

/** A gauge in the corner of the page, and what its host has heard. */
function show(Gauge: any, width: number, height: number, data: GaugeData, options = {}) {
  const drawing = testDrawing()
  Object.assign(drawing.host.style, { width: `${width}px`, height: `${height}px` })
  const heard: [string, unknown, unknown][] = []
  const hear = (event: any) => heard.push([event.getType(), event.getOldValue(), event.getNewValue()])
  const gauge = Gauge.newInstance(drawing.context, hear, null, options)
  drawing.stage.addChild(gauge)
  gauge.render(data, width, height)
  return { ...drawing, gauge, heard }
}

test.each([
  [0, 1, 0],
  [90, 0, -1],
  [180, -1, 0],
  ['270', 0, 1],
  [-90, 0, 1],
  [45, 1, 0],
])('a lamp turned by %s points there and fills its space', (rotation, right, down) => {
  for (const type of ['triangle', 'arrow']) {
    const { root } = show(KroLedGauge, 102, 62, { value: 1, rotation }, { type })
    for (const [i, path] of root.querySelectorAll('path').entries()) {
      const box = path.getBoundingClientRect()
      expect([box.x + box.width / 2, box.y + box.height / 2].map(Math.round)).toEqual([51, 31])
      expect(box.height).toBeCloseTo(i ? 54 : 60, 1)
      const { c, d } = path.getScreenCTM()!
      const up = [-c, -d].map(part => part / Math.hypot(c, d))
      expect(up).toEqual([right, down].map(part => expect.closeTo(part)))
    }
    clearPage()
  }
})
