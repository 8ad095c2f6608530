import { expect, test, vi } from 'vitest'
import { showSales } from './test-support.ts'

const bar = '\n  <krom:barChart>\n    <krom:legend/>\n  </krom:barChart>'
const lamp = '\n  <krom:ledGauge value="1"></krom:ledGauge>'
const meter = '\n  <krom:statusMeterGauge value="2"></krom:statusMeterGauge>'
const dial = '\n  <krom:dialGauge></krom:dialGauge>'

test.each([
  ['a chart alone', `<a/>${bar}${lamp}<b/>`, bar],
  ['all gauges', `<a/>${lamp}<b/>${meter}<c/>`, `${lamp}<b/>${meter}`],
  ['everything, where there is neither', `<a>${dial}</a>`, `<a>${dial}</a>`],
])('a source is shown with %s', async (_, source, shown) => {
  await showSales('<krom:sourceViewer id="viewer" src="#{shop.source}"/>', [], {
    source: `data:text/xml,${encodeURIComponent(source)}`,
  })
  await vi.waitFor(() => expect(document.querySelector('textarea')).toHaveProperty('value', shown))
})
