/** Each example makes the two records of a chart. What a record leaves out has its default. */
const EXAMPLES = {
  Bars() {
    const options = {}
    const data = {
      title: 'Orders',
      groups: ['Q1', 'Q2', 'Q3', 'Q4'],
      series: [
        { name: 'North', data: [42, 55, 61, 48] },
        { name: 'South', data: [31, 28, 45, 52] },
      ],
    }
    return [options, data]
  },
}

function show(name, make) {
  const host = addExample(name, make)
  const svg = KroSvgUtils.createSvgDocument()
  host.append(svg)
  const context = new KroSvgContext(svg)
  const [options, data] = make()
  const chart = KroChart.newInstance(context, undefined, undefined, options)
  context.getStage().addChild(chart)
  const draw = () => chart.render(undefined, host.clientWidth, host.clientHeight)
  chart.render(data, host.clientWidth, host.clientHeight)
  addEventListener('resize', draw)
}

for (const [name, make] of Object.entries(EXAMPLES)) show(name, make)
