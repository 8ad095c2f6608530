/**
 * A script of the application package: a classic script that the boot page or the tag resource registry loads.
 * It bundles the folders in `provides` and publishes them; every other script reads their exports from the
 * globals below, so that no module exists twice.
 */
export interface PackageScript {
  file: string
  entry: string
  provides?: string[]
}

export const SCRIPTS: PackageScript[] = [
  { file: 'js/tavo.js', entry: 'src/tavo.ts', provides: ['#base', '#el', '#controller', '#page'] },
  { file: 'js/session-key.js', entry: 'src/pages/session-key.ts' },
  { file: 'js/bootstrap.js', entry: 'src/pages/bootstrap.ts' },
  { file: 'js/login.js', entry: 'src/pages/login.ts' },
  { file: 'js/toolkit/KroToolkit.js', entry: 'src/toolkit/index.ts', provides: ['#toolkit'] },
  { file: 'js/toolkit/KroSvgToolkit.js', entry: 'src/toolkit/svg/index.ts' },
  { file: 'js/toolkit/KroCanvasToolkit.js', entry: 'src/toolkit/canvas/index.ts' },
  { file: 'js/toolkit/KroAxis.js', entry: 'src/toolkit/axis/index.ts', provides: ['#axis'] },
  { file: 'js/toolkit/KroLegend.js', entry: 'src/toolkit/legend/index.ts', provides: ['#legend'] },
  { file: 'js/toolkit/KroChart.js', entry: 'src/toolkit/chart/index.ts', provides: ['#chart'] },
  { file: 'js/toolkit/KroSparkChart.js', entry: 'src/toolkit/spark-chart/index.ts' },
  { file: 'js/toolkit/KroGauge.js', entry: 'src/toolkit/gauge/index.ts' },
  { file: 'js/toolkit/KroThematicMap.js', entry: 'src/toolkit/thematic-map/index.ts' },
  { file: 'js/toolkit/KroGeoMap.js', entry: 'src/toolkit/geo-map/index.ts', provides: ['#geo-map'] },
  { file: 'js/krom/krom-renderer.js', entry: 'src/components/krom/index.ts' },
  { file: 'js/zov-carousel.js', entry: 'src/components/carousel/index.ts' },
  {
    file: 'js/zov-commonTags.js',
    entry: 'src/components/common-tags/publish.ts',
    provides: ['#common-tags'],
  },
  {
    file: 'js/zov-page-transitions.js',
    entry: 'src/components/page-transitions/publish.ts',
    provides: ['#page-transitions'],
  },
  { file: 'js/zov-listView.js', entry: 'src/components/list-view/index.ts' },
  { file: 'js/zov-panels.js', entry: 'src/components/panels/index.ts' },
  { file: 'js/zov-panelSplitter.js', entry: 'src/components/panel-splitter/index.ts' },
  { file: 'js/zov-popup.js', entry: 'src/components/popup/index.ts' },
  { file: 'js/zov-selects.js', entry: 'src/components/selects/index.ts' },
  { file: 'js/zov-inputDate.js', entry: 'src/components/input-date/index.ts' },
  { file: 'js/zov-inputNumberSlider.js', entry: 'src/components/input-number-slider/index.ts' },
  { file: 'js/zov-converter.js', entry: 'src/components/converter/index.ts' },
]

/**
 * Stand-ins for the two scripts that a native container provides, and for the services that draw street maps. Tests use
 * `stand-in.js` to start the container with beans of their own.
 */
export const SAMPLE_SCRIPTS: PackageScript[] = [
  { file: 'container/phone-bridge.js', entry: 'src/container/phone-bridge.ts' },
  { file: 'container/device-integration.js', entry: 'sample/container.ts' },
  { file: 'container/stand-in.js', entry: 'src/container/index.ts' },
  { file: 'map-server/vtcl/jslib/quorixmaps.js', entry: 'src/map-services/quorixmaps.ts' },
  { file: 'map-server/eplacer/jslib/quorixeplacer.js', entry: 'src/map-services/quorixeplacer.ts' },
  { file: 'map-server/google-maps.js', entry: 'src/map-services/google-maps.ts' },
]

/** The globals from which a script reads the aliased imports that it does not provide itself. */
export const SHARED_GLOBALS: Record<string, string> = {
  jquery: 'jQuery',
  '#base': 'tavo.modules.base',
  '#el': 'tavo.modules.el',
  '#controller': 'tavo.modules.controller',
  '#page': 'tavo.modules.page',
  '#common-tags': 'tavo.modules.commonTags',
  '#page-transitions': 'tavo.modules.pageTransitions',
  '#toolkit': 'globalThis',
  '#axis': 'globalThis',
  '#legend': 'globalThis',
  '#chart': 'globalThis',
  '#geo-map': 'globalThis',
}
