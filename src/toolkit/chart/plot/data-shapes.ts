import { type KroDisplayable, type KroRectangle, KroSolidFill } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { SeriesType } from '../data/chart-data.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'

/** For shapes that are not seen, but answer the pointer. */
export const UNSEEN_FILL = new KroSolidFill('#FFFFFF', 0.001)

const restingPlaces = new WeakMap<KroDisplayable, KroRectangle>()

/** Remembers where in the plot area the shape of a data item stands, whatever an animation makes of it meanwhile. */
export function setRestingPlace(shape: KroDisplayable, place: KroRectangle): void {
  restingPlaces.set(shape, place)
}

export function getRestingPlace(shape: KroDisplayable): KroRectangle {
  return restingPlaces.get(shape)!
}

/** The series that are shown, by index. */
export function getRenderedSeries(chart: KroChartImpl, type?: SeriesType): number[] {
  const indexes = Array.from({ length: KroChartDataUtils.getSeriesCount(chart) }, (_, index) => index)
  return indexes.filter(
    index =>
      KroChartStyleUtils.isSeriesRendered(chart, index) &&
      (!type || KroChartStyleUtils.getSeriesType(chart, index) === type),
  )
}

/** Makes one paint for each key: a drawing has thousands of shapes in few colours, and a gradient is an element. */
export function sharedPaint<Paint>(): (key: string, make: () => Paint) => Paint {
  const paints = new Map<string, Paint>()
  return (key, make) => {
    const paint = paints.get(key) ?? make()
    paints.set(key, paint)
    return paint
  }
}
