import type { ChartData } from '#chart'
import type { TypeHandler } from '#page'
import { DEFAULT_BAR_DATA } from './chart/example-data.ts'
import { drawnTag } from './drawing/drawn-tag.ts'

const drawn = drawnTag({
  component: 'KroChart',
  standardSize: { width: 300, height: 250 },
  probes: [],
  read() {
    const { ChartData: samples } = globalThis as { ChartData?: { BAR_DATA?: ChartData } }
    return { options: { chart: { type: 'bar' } }, data: samples?.BAR_DATA ?? DEFAULT_BAR_DATA }
  },
})

/** The tag that existed before each type of chart had its own. Shows the page's sample data as bars, in one size. */
export const chart: TypeHandler = {
  ...drawn,

  create(node, id) {
    const root = drawn.create!(node, id) as HTMLElement
    Object.assign(root.style, { width: '300px', height: '250px' })
    return root
  },
}
