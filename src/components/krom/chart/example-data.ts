import type { DataItem } from '#chart'

/** Shown in previews. */
export const DEFAULT_AREA_DATA = seriesOf(
  [74, 42, 70, 46],
  [50, 58, 46, 54],
  [34, 22, 30, 32],
  [18, 6, 14, 22],
)
export const DEFAULT_BAR_DATA = seriesOf([42, 34], [55, 30], [36, 50], [22, 46], [22, 46])
export const DEFAULT_LINE_DATA = seriesOf(
  [74, 62, 70, 76, 66],
  [50, 38, 46, 54, 42],
  [34, 22, 30, 32, 26],
  [18, 6, 14, 22, 10],
  [3, 2, 3, 3, 2],
)
export const DEFAULT_COMBO_DATA = DEFAULT_BAR_DATA
export const DEFAULT_SCATTER_DATA = seriesOf(
  points([15, 15], [25, 43], [25, 25]),
  points([25, 15], [55, 45], [57, 47]),
  points([17, 36], [32, 52], [26, 28]),
  points([38, 22], [43, 43], [58, 36]),
)
export const DEFAULT_BUBBLE_DATA = seriesOf(
  points([15, 25, 5], [25, 30, 12], [25, 45, 12]),
  points([15, 15, 8], [20, 35, 14], [40, 55, 35]),
  points([10, 10, 8], [18, 55, 10], [40, 50, 18]),
  points([8, 20, 6], [11, 30, 8], [30, 40, 15]),
)
export const DEFAULT_PIE_DATA = {
  groups: [''],
  series: [42, 55, 36, 22, 22].map((value, at) => ({
    id: `Series ${at + 1}`,
    name: `Series ${at + 1}`,
    data: [value],
  })),
}

export const DEFAULT_SPARK_DATA = [20, 25, 15, 10, 18, 15, 20, 15, 25, 30, 20, 18, 25, 28, 30]
export const DEFAULT_SPARK_OPTIONS = { type: 'line', color: '#00FF00' }

/** Groups "Group A", "Group B" ... and series "Series 1", "Series 2" ... with these data items. */
function seriesOf(...rows: DataItem[][]) {
  return {
    groups: rows[0]!.map((_, at) => `Group ${'ABCDE'[at]}`),
    series: rows.map((data, at) => ({ name: `Series ${at + 1}`, data })),
  }
}

function points(...places: [x: number, y: number, z?: number][]): DataItem[] {
  return places.map(([x, y, z]) => (z === undefined ? { x, y } : { x, y, z }))
}
