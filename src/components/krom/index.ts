import { registerRenderers } from '#page'
import * as cartesianCharts from './chart/cartesian-charts.ts'
import { dataLayerRenderer } from './data-layer.ts'

registerRenderers('krom', {
  ...cartesianCharts,
  areaDataLayer: dataLayerRenderer,
  pointDataLayer: dataLayerRenderer,
})
