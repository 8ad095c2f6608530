import { publish } from '#base'
import { CORE_NAMESPACE } from '#page'
import { defaultColors, defaultShapes, getAttributeFromGroup } from './attribute-groups.ts'
import { DefaultChartStyle } from './chart/default-style.ts'
import * as exampleData from './chart/example-data.ts'
import { dataLayerRenderer } from './data-layer.ts'
import { dumpObj } from './debug-dump.ts'
import { COMPONENT_INSTANCE } from './drawing/drawing.ts'
import { isSvgAvailable, loadCanvasToolkitJs } from './drawing/surface.ts'
import { loadKroResources } from './drawing/toolkit-texts.ts'
import * as dialStyles from './gauge/dial-styles.ts'
import { DefaultGaugeStyle } from './gauge/gauge-tag.ts'
import { renderMap } from './geo-map/map-services.ts'
import { loadMapLayerAndResource } from './thematic-map/base-maps.ts'
import { DefaultThematicMapStyle } from './thematic-map/default-style.ts'
import { THEMATICMAP_DEFAULT_TOP_LAYER_MAPPING } from './thematic-map/preview.ts'

/** The names for page scripts: the built-in styles, on which they base their own, and some helpers. */
publish('krom', {
  ZOV_NAMESPACE: CORE_NAMESPACE,
  KROM_NAMESPACE: 'urn:quorix:tavoqv:krom',
  COMPONENT_INSTANCE,
  defaultColors,
  defaultShapes,
  DefaultChartStyle,
  DefaultGaugeStyle,
  DefaultThematicMapStyle,
  THEMATICMAP_DEFAULT_TOP_LAYER_MAPPING,
  ...dialStyles,
  ...exampleData,
  dataLayerRenderer,
  getAttributeFromGroup,
  isSvgAvailable,
  loadCanvasToolkitJs,
  loadKroResources,
  loadMapLayerAndResource,
  dumpObj,
})

/** Google's script calls this function by its global name. */
Object.assign(globalThis, { renderMap })
