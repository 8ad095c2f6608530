import { publish } from '#base'
import { CORE_NAMESPACE } from '#page'
import { defaultColors, defaultShapes, getAttributeFromGroup } from './attribute-groups.ts'
import { DefaultChartStyle } from './chart/default-style.ts'
import * as exampleData from './chart/example-data.ts'
import { dataLayerRenderer } from './data-layer.ts'
import { dumpObj } from './debug-dump.ts'
import { isSvgAvailable, loadCanvasToolkitJs } from './drawing/surface.ts'
import { loadKroResources } from './drawing/toolkit-texts.ts'
import * as dialStyles from './gauge/dial-styles.ts'
import { DefaultGaugeStyle } from './gauge/gauge-tag.ts'

/** What the scripts of pages find: the built-in styles, which they build their own on, and some helpers. */
publish('krom', {
  ZOV_NAMESPACE: CORE_NAMESPACE,
  KROM_NAMESPACE: 'urn:quorix:tavoqv:krom',
  defaultColors,
  defaultShapes,
  DefaultChartStyle,
  DefaultGaugeStyle,
  ...dialStyles,
  ...exampleData,
  dataLayerRenderer,
  getAttributeFromGroup,
  isSvgAvailable,
  loadCanvasToolkitJs,
  loadKroResources,
  dumpObj,
})
