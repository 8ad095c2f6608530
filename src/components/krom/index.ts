import { registerRenderers } from '#page'
import * as cartesianCharts from './chart/cartesian-charts.ts'
import { pieChart } from './chart/pie-chart.ts'
import { sparkChart } from './chart/spark-chart.ts'
import { dataLayerRenderer } from './data-layer.ts'
import { dialGauge } from './gauge/dial-gauge.ts'
import { ledGauge, statusMeterGauge } from './gauge/gauges.ts'
import { geographicMap } from './geo-map/geographic-map.ts'
import { chart } from './sample-chart.ts'
import { sourceViewer } from './source-viewer.ts'
import { thematicMap } from './thematic-map/thematic-map.ts'
import './publish.ts'

registerRenderers('krom', {
  ...cartesianCharts,
  pieChart,
  sparkChart,
  ledGauge,
  statusMeterGauge,
  dialGauge,
  thematicMap,
  geographicMap,
  chart,
  sourceViewer,
  areaDataLayer: dataLayerRenderer,
  pointDataLayer: dataLayerRenderer,
})
