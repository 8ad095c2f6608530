import { addExample } from './examples.js'

/** Each example returns the two records of a chart. The application's style and the defaults provide the rest. */
const EXAMPLES = {
  Bars() {
    const options = {}
    const data = {
      title: 'Orders',
      subtitle: 'in thousands',
      groups: ['Q1', 'Q2', 'Q3', 'Q4'],
      series: [
        { name: 'North', data: [42, 55, 61, 48] },
        { name: 'South', data: [31, 28, 45, 52] },
      ],
    }
    return { options, data }
  },

  'Horizontal bars'() {
    const options = {
      chart: { type: 'horizontalBar' },
      styleDefaults: { colors: ['#1c7ed6', '#ffa94d'], seriesEffect: 'color' },
    }
    const data = {
      groups: ['Apples', 'Pears', 'Plums'],
      series: [
        { name: 'Sold', data: [120, 80, 45] },
        { name: 'Returned', data: [6, 12, 3] },
      ],
      footnote: 'Boxes of ten kilograms',
    }
    return { options, data }
  },

  'Stacked, with two value axes'() {
    const options = { chart: { stack: 'on' } }
    const data = {
      groups: ['Mon', 'Tue', 'Wed', 'Thu', 'Fri'],
      series: [
        { name: 'Repairs', data: [12, 9, 14, 11, 8] },
        { name: 'Checks', data: [5, 7, 4, 6, 9] },
        { name: 'Cost', data: [840, 910, 1120, 980, 760], assignedToY2: true },
      ],
      yAxis: { title: 'Visits' },
      y2Axis: { title: 'Cost in euros' },
    }
    return { options, data }
  },

  'A stack around zero'() {
    const options = { chart: { stack: 'on' }, styleDefaults: { seriesEffect: 'color' } }
    const data = {
      groups: ['Q1', 'Q2', 'Q3', 'Q4'],
      series: [
        { name: 'Sales', color: 'steelblue', data: [42, 38, 55, 61] },
        { name: 'Service', color: 'skyblue', data: [12, 15, 14, 18] },
        { name: 'Wages', color: 'tomato', data: [-25, -26, -28, -30] },
        { name: 'Rent', color: 'sandybrown', data: [-12, -12, -14, -14] },
      ],
    }
    return { options, data }
  },

  Lines() {
    const options = { chart: { type: 'line' } }
    const data = {
      title: 'Temperature',
      groups: ['6:00', '8:00', '10:00', '12:00', '14:00', '16:00', '18:00'],
      series: [
        { name: 'Hall', data: [17, 19, 21, 23, 24, 23, 21], markerDisplayed: true },
        // A missing value leaves a gap in the line. A value between gaps is shown as a marker.
        { name: 'Yard', data: [9, 12, null, 18, null, 17, 14], lineStyle: 'dashed' },
      ],
    }
    return { options, data }
  },

  'What is normal'() {
    const options = { chart: { type: 'line' }, yAxis: { scaledFromBaseline: 'off' } }
    const data = {
      groups: ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'],
      series: [{ name: 'Pressure', data: [5.2, 5.6, 6.4, 5.9, 6.8, 5.4, 5.1] }],
      yAxis: {
        referenceObjects: [
          {
            type: 'area',
            text: 'Normal',
            lowValue: 5,
            highValue: 6,
            color: 'rgba(81, 207, 102, 0.3)',
            displayInLegend: 'on',
          },
          {
            text: 'Limit',
            lineValue: 6.5,
            color: '#e03131',
            lineWidth: 2,
            lineStyle: 'dashed',
            location: 'front',
            displayInLegend: 'on',
          },
        ],
      },
    }
    return { options, data }
  },

  'Stacked areas'() {
    const options = { chart: { type: 'area', stack: 'on' } }
    const data = {
      groups: ['2021', '2022', '2023', '2024', '2025'],
      series: [
        { name: 'Service', data: [14, 18, 25, 31, 40] },
        { name: 'Parts', data: [22, 24, 23, 27, 30] },
        { name: 'Machines', data: [35, 30, 38, 36, 42] },
      ],
    }
    return { options, data }
  },

  Combination() {
    const options = { chart: { type: 'combo' } }
    const data = {
      groups: ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun'],
      series: [
        { name: 'Made', type: 'bar', data: [30, 34, 41, 38, 45, 47] },
        { name: 'Planned', type: 'line', data: [32, 34, 38, 42, 44, 48] },
        { name: 'In store', type: 'area', data: [12, 15, 20, 17, 21, 23] },
      ],
    }
    return { options, data }
  },

  Scatter() {
    const options = { chart: { type: 'scatter' } }
    const data = {
      series: [
        {
          name: 'Trucks',
          data: [
            { x: 120, y: 31 },
            { x: 340, y: 35 },
            { x: 510, y: 33 },
            { x: 660, y: 39 },
          ],
        },
        {
          name: 'Vans',
          data: [
            { x: 80, y: 11 },
            { x: 150, y: 12 },
            { x: 290, y: 10 },
            { x: 430, y: 14 },
          ],
        },
      ],
      xAxis: { title: 'Kilometres a day' },
      yAxis: { title: 'Litres' },
    }
    return { options, data }
  },

  Bubbles() {
    const options = { chart: { type: 'bubble' } }
    const data = {
      series: [
        {
          name: 'Cities',
          data: [
            { x: 10, y: 62, z: 90 },
            { x: 24, y: 48, z: 40 },
            { x: 33, y: 71, z: 65 },
          ],
        },
        {
          name: 'Towns',
          data: [
            { x: 15, y: 30, z: 12 },
            { x: 28, y: 25, z: 20 },
            { x: 40, y: 41, z: 8 },
          ],
        },
      ],
      xAxis: { title: 'Shops' },
      yAxis: { title: 'Visitors' },
    }
    return { options, data }
  },

  'A pie'() {
    const options = { chart: { type: 'pie' }, styleDefaults: { sliceLabel: { textType: 'textAndPercent' } } }
    const data = {
      // Shown below the pie.
      groups: ['Orders of March'],
      series: [
        { name: 'Coffee', data: [42] },
        { name: 'Tea', data: [25] },
        { name: 'Cakes', data: [18] },
        { name: 'Other', data: [9] },
      ],
      legend: { title: 'Goods' },
    }
    return { options, data }
  },

  'A solid pie'() {
    const options = {
      chart: { type: 'pie', dataSelection: 'single', rolloverBehavior: 'dim' },
      styleDefaults: { threeDEffect: 'on' },
    }
    const data = {
      groups: [''],
      series: [
        { name: 'Trains', data: [51] },
        { name: 'Trucks', data: [32], pieSliceExplode: 10 },
        { name: 'Ships', data: [14] },
        { name: 'Planes', data: [3] },
      ],
    }
    return { options, data }
  },

  'A time axis'() {
    const options = { chart: { type: 'line' } }
    const day = (month, date) => Date.UTC(2026, month - 1, date)
    const data = {
      timeAxisType: 'enabled',
      groups: [day(3, 2), day(3, 4), day(3, 5), day(3, 9), day(3, 12), day(3, 18)],
      series: [{ name: 'Open faults', data: [14, 11, 12, 7, 9, 3] }],
    }
    return { options, data }
  },

  'Much data'() {
    const options = {
      chart: { type: 'line' },
      legend: { scrolling: 'asNeeded' },
      styleDefaults: { lineWidth: 1 },
    }
    const groups = Array.from({ length: 52 }, (_, week) => `Week ${week + 1}`)
    const series = Array.from({ length: 20 }, (_, line) => ({
      name: `Line ${line + 1}`,
      data: groups.map((_, week) => 50 + (line + 5) * Math.sin(line / 3 + week / 8)),
    }))
    const data = { groups, series }
    return { options, data }
  },

  'No data'() {
    const options = { chart: { emptyText: 'No orders yet' } }
    const data = {}
    return { options, data }
  },
}

function show(name, make) {
  const host = addExample(name, make)
  const svg = KroSvgUtils.createSvgDocument()
  host.append(svg)
  const context = new KroSvgContext(svg)
  const { options, data } = make()
  const styled = KroJSONUtils.merge(options, CustomChartStyle)
  const chart = KroChart.newInstance(context, undefined, undefined, styled)
  context.getStage().addChild(chart)
  chart.render(data, host.clientWidth, host.clientHeight)
  addEventListener('resize', () => chart.render(undefined, host.clientWidth, host.clientHeight))
}

for (const [name, make] of Object.entries(EXAMPLES)) show(name, make)
