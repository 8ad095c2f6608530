import { KroMath, KroNumberText, KroObj, type KroXmlNode } from '#toolkit'
import type {
  MapDataItem,
  MapDataLayer,
  MapLayerOptions,
  ThematicMapData,
  ThematicMapOptions,
} from '../options.ts'
import { project } from '../projections.ts'
import { MapElement } from './map-element.ts'

/**
 * Creates the document that a map is drawn from:
 *
 *     <md>
 *       <mapProperties baseMapName="usa" zooming="auto">
 *         <regionLayer inlineStyle="border-color:#ffffff"/>
 *         <mapHierarchy><areaLayer layerName="states"/></mapHierarchy>
 *       </mapProperties>
 *       <layers>
 *         <layer id="states" clientId="sales" selectionMode="single">
 *           <data><row id="TX" rowKey="7" styleId="area" area_shortDesc="12%"/></data>
 *           <styles><colorStyles id="area"/></styles>
 *         </layer>
 *       </layers>
 *     </md>
 *
 * The names of the attributes for the look of a row begin with the id of its style element, which tells an area from a
 * marker. A host may also pass such a document as a text. Here its elements are created directly, since writing and
 * parsing a text would take a third of the time that a map takes.
 */
export const KroThematicMapJsonToXmlConverter = {
  /** `basemap` is the root element of a custom base map. A still map, as on a canvas, has no transitions. */
  convertJsonToXml(
    data: ThematicMapData,
    options: ThematicMapOptions,
    isStill: boolean,
    basemap?: KroXmlNode,
  ): KroXmlNode {
    const dataLayers = (data.dataLayers ?? []).map(layer => newDataLayer(layer, options, isStill))
    return new MapElement('md', {}, [
      newMapProperties(options, isStill),
      ...(basemap ? [basemap] : []),
      new MapElement('layers', {}, dataLayers),
    ])
  },
}
KroObj.createSubclass(KroThematicMapJsonToXmlConverter, KroObj, 'KroThematicMapJsonToXmlConverter')

function newMapProperties(options: ThematicMapOptions, isStill: boolean): MapElement {
  const { areaLayerStyle: inlineStyle, hoverStyle, selectStyle, markerStyle, layers = [] } = options
  const attributes = {
    animationDuration: toSeconds(options.animationDuration),
    animationOnDisplay: options.animationOnDisplay,
    animationOnMapChange: options.animationOnMapChange,
    baseMapName: options.basemap,
    source: options.source,
    displayTooltips: options.tooltipDisplay,
    zooming: options.zooming,
    panning: options.panning,
    initialZooming: options.initialZooming,
    inlineStyle: 'background-color:none;',
    controlPanelBehavior: 'hidden',
  }
  return new MapElement('mapProperties', attributes, [
    new MapElement('regionLayer', { inlineStyle, hoverStyle, selectStyle }),
    new MapElement('markerStyle', { inlineStyle: markerStyle?.textStyle }),
    new MapElement(
      'mapHierarchy',
      {},
      layers.map(layer => newMapLayer(layer, isStill)),
    ),
  ])
}

function newMapLayer(options: MapLayerOptions, isStill: boolean): MapElement {
  const { layer, type, labelDisplay, labelStyle, labelType } = options
  return new MapElement(`${type}Layer`, {
    layerName: layer,
    labelDisplay,
    labelStyle,
    labelType,
    animationDuration: isStill ? undefined : options.animationDuration,
    animationOnLayerChange: (!isStill && options.animationOnLayerChange) || 'none',
  })
}

function newDataLayer(layer: MapDataLayer, options: ThematicMapOptions, isStill: boolean): MapElement {
  const attributes = {
    animationDuration: isStill ? undefined : toSeconds(layer.animationDuration),
    animationDataChange: (!isStill && layer.animationOnDataChange) || 'none',
    clientId: layer.id,
    id: layer.associatedLayer,
    selectionMode: layer.dataSelection,
    emptyText: layer.emptyText,
    isolatedRowKey: textOf(layer.isolatedRowKey),
    showWith: layer.associatedWith,
  }
  const drilled = new Set([layer.disclosedRowKeys ?? []].flat().map(textOf))
  const selected = new Set([layer.selectedRowKeys ?? []].flat().map(textOf))
  const rows = (layer.data ?? []).map(item => {
    const row = item.type === 'marker' ? newMarkerRow(item, options) : newAreaRow(item, options)
    return new MapElement('row', {
      ...row,
      drilled: drilled.has(row.rowKey),
      selected: selected.has(row.rowKey),
    })
  })
  return new MapElement('layer', attributes, [new MapElement('data', {}, rows), STYLES])
}

const STYLES = new MapElement('styles', {}, [
  new MapElement('colorStyles', { id: 'area' }),
  new MapElement('graduatedSymbol', { id: 'marker' }),
])

function newAreaRow(item: MapDataItem, options: ThematicMapOptions) {
  return {
    styleId: 'area',
    ...commonOf(item),
    area_labelDisplay: item.labelDisplay,
    area_label: KroNumberText.writeGiven(item.label),
    area_labelStyle: item.labelStyle,
    area_shortDesc: KroNumberText.writeGiven(item.shortDesc),
    area_inlineStyle: styleOf(item, options),
  }
}

function newMarkerRow(item: MapDataItem, options: ThematicMapOptions) {
  return {
    styleId: 'marker',
    ...commonOf(item),
    ...(item.location ? undefined : placeOf(item, options.basemap)),
    source: item.source,
    sourceHover: item.sourceHover,
    sourceSelected: item.sourceSelected,
    sourceHoverSelected: item.sourceHoverSelected,
    marker_labelDisplay: item.labelDisplay,
    marker_label: KroNumberText.writeGiven(item.label),
    marker_labelStyle: item.labelStyle,
    marker_labelPosition: item.labelPosition,
    marker_shortDesc: KroNumberText.writeGiven(item.shortDesc),
    marker_scaleX: item.scaleX,
    marker_scaleY: item.scaleY,
    marker_shapeType: item.shape,
    marker_inlineStyle: styleOf(item, options),
  }
}

function commonOf({ clientId, _rowKey, location, action }: MapDataItem) {
  const actionText = textOf(action)
  return { clientId, rowKey: textOf(_rowKey), id: location, hasAction: !!actionText, action: actionText }
}

/** Returns undefined for an item without coordinates, or at a place that the map does not show. */
function placeOf({ x, y }: MapDataItem, baseMap = 'world'): { x: string; y: string } | undefined {
  const [longitude, latitude] = [KroMath.numberIn(x), KroMath.numberIn(y)]
  if (longitude === undefined || latitude === undefined) return undefined
  const place = project(longitude, latitude, baseMap)
  return place ? { x: String(place[0]), y: String(place[1]) } : undefined
}

function styleOf(item: MapDataItem, { markerStyle, areaStyles }: ThematicMapOptions): string {
  const common = item.type === 'marker' ? markerStyle : undefined
  const color = item.color || common?.['background-color']
  const { 'border-color': borderColor, 'border-width': borderWidth } = areaStyles?.area ?? {}
  let style = declare('opacity', item.opacity ?? common?.opacity)
  if (item.gradientEffects === 'auto')
    style += declare('gradient', 'true') + declare('background-color', color)
  else if (item.fillPattern) {
    style += declare('pattern', item.fillPattern) + declare('pattern-color', color)
    style += declare('background-color', '#ffffff')
  } else style += declare('background-color', color)
  return style + declare('border-color', borderColor) + declare('border-width', borderWidth)
}

function declare(name: string, value: string | number | undefined): string {
  return value === undefined || value === null || value === '' ? '' : `${name}:${value};`
}

function toSeconds(milliseconds: number | undefined): number | undefined {
  return milliseconds === undefined ? undefined : milliseconds / 1000
}

/** Converts a value to a text, since a key, label or action of 0 would be left out. */
function textOf(value: string | number | null | undefined): string | undefined {
  return value === undefined || value === null ? undefined : String(value)
}
