/**
 * Measures charts on a slow phone next to other libraries: 1,000 bars, with the first display, new data and moves of
 * the data cursor, and a pie of twelve slices, also with a single step of the animation from old data to new.
 */
import { type Candidates, measureSideBySide } from './side-by-side.ts'

await measureSideBySide(
  '1,000 bars',
  ['d3/dist/d3.min.js', '@observablehq/plot/dist/plot.umd.min.js'],
  12,
  drawBars,
)
await measureSideBySide('A pie of 12 slices', ['echarts/dist/echarts.min.js'], 40, drawPies)

/** Runs in the page, like `drawPies`. */
function drawBars(): Candidates {
  const { KroSvgUtils, KroSvgContext, KroChart, Plot } = globalThis as any
  const groups = Array.from({ length: 50 }, (_, i) => `G${i}`)
  const names = Array.from({ length: 20 }, (_, i) => `S${i}`)
  const valueAt = (version: number, series: number, group: number) =>
    10 + ((series * 31 + group * 17 + version * 13) % 90)

  const plotOf = (version: number): HTMLElement => {
    const values = names.flatMap((series, s) =>
      groups.map((group, g) => ({ series, group, value: valueAt(version, s, g) })),
    )
    const bars = { fx: 'group', x: 'series', y: 'value', fill: 'series', inset: 0 }
    return Plot.plot({
      width: 800,
      height: 400,
      color: { legend: true, domain: names },
      x: { axis: null, padding: 0, round: false },
      fx: { domain: groups, padding: 0.1, round: false },
      marks: [Plot.barY(values, bars)],
    })
  }
  const dataOf = (version: number) => ({
    groups,
    series: names.map((name, s) => ({ name, data: groups.map((_, g) => valueAt(version, s, g)) })),
  })

  const chartIn = (host: HTMLElement, options?: object) => {
    Object.assign(host.style, { width: '800px', height: '400px' })
    const svg = KroSvgUtils.createSvgDocument()
    host.append(svg)
    const context = new KroSvgContext(svg)
    const chart = KroChart.newInstance(context, undefined, undefined, options)
    context.getStage().addChild(chart)
    chart.render(dataOf(0), 800, 400)
    return chart
  }

  return {
    'Observable Plot': host => {
      host.append(plotOf(0))
      return { 'new data': [1, 2, 3].map(version => () => host.replaceChildren(plotOf(version))) }
    },
    chart: host => {
      const chart = chartIn(host)
      return { 'new data': [1, 2, 3].map(version => () => chart.render(dataOf(version))) }
    },
    'chart with a data cursor': host => {
      chartIn(host, { chart: { dataCursor: 'on' } })
      const moveTo = (clientX: number) => () => {
        const event = new MouseEvent('mousemove', { clientX, clientY: 200, bubbles: true })
        document.elementFromPoint(clientX, 200)!.dispatchEvent(event)
      }
      return { 'move of the cursor': [200, 300, 400].map(moveTo) }
    },
  }
}

function drawPies(): Candidates {
  const { KroSvgUtils, KroSvgContext, KroChart, echarts } = globalThis as any
  const names = 'Coffee,Tea,Water,Juice,Milk,Cakes,Bread,Fruit,Salads,Soups,Ice cream,Other'.split(',')
  const valueAt = (version: number, slice: number) => 10 + ((slice * 31 + version * 13) % 90)
  const versions = [1, 2, 3]
  return {
    ECharts: host => {
      const chart = echarts.init(host, null, { renderer: 'svg', width: 360, height: 300 })
      const show = (version: number) => {
        const data = names.map((name, slice) => ({ name, value: valueAt(version, slice) }))
        const series = { type: 'pie', radius: '66%', label: { formatter: '{b}, {d}%' }, data }
        chart.setOption({ animation: false, series })
        chart.getZr().flush()
      }
      show(0)
      return { 'new data': versions.map(version => () => show(version)) }
    },
    chart: host => {
      Object.assign(host.style, { width: '360px', height: '300px' })
      const svg = KroSvgUtils.createSvgDocument()
      host.append(svg)
      const context = new KroSvgContext(svg)
      const chart = KroChart.newInstance(context, undefined, undefined, {
        chart: { type: 'pie' },
        legend: { position: 'none' },
        styleDefaults: { sliceLabel: { textType: 'textAndPercent' } },
      })
      context.getStage().addChild(chart)
      const show = (version: number) => {
        const series = names.map((name, slice) => ({ name, data: [valueAt(version, slice)] }))
        chart.render({ groups: [''], series }, 360, 300)
      }
      show(0)
      return {
        'new data': versions.map(version => () => show(version)),
        'step of a change': versions.map(() => () => chart.pieChart.render()),
      }
    },
  }
}
