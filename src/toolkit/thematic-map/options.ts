import type { LegendData, LegendUserOptions } from '#legend'
import { KroJSONUtils, KroObj } from '#toolkit'

type Switch = 'auto' | 'none'

/** The options that a page sets for a map. Styles are inline CSS, times are in milliseconds. */
export interface ThematicMapOptions {
  /** The name of a built-in base map, or the id of the custom one. */
  basemap?: string
  /** The file of a custom base map, and its root element as a text. */
  source?: string
  customBasemap?: string | null
  /** The area layers, the most detailed one first. The last one is shown initially, the others when it is drilled. */
  layers?: MapLayerOptions[]
  zooming?: Switch
  panning?: Switch
  /** "auto" initially shows the region of the data, any other value the whole map. */
  initialZooming?: Switch
  /** "auto" puts the name of the place before the text of the data, "shortDescOnly" does not. */
  tooltipDisplay?: Switch | 'shortDescOnly'
  animationDuration?: number
  /** Names of transitions. */
  animationOnDisplay?: string
  animationOnMapChange?: string
  /** The style of areas without data, and of the names of areas. */
  areaLayerStyle?: string
  /** The borders of areas that have data. */
  areaStyles?: { area?: { 'border-color'?: string; 'border-width'?: string } }
  hoverStyle?: string
  selectStyle?: string
  markerStyle?: { 'background-color'?: string; opacity?: string | number; textStyle?: string }
  legend: LegendUserOptions & { position: string }
  layout: {
    /** The scale of all gaps. If it is missing, it is derived from the size of the map. */
    gapRatio: number | null
    /** The largest share of the room that the legend may take. */
    legendMaxSize: number
    legendGap: number
  }
}

export interface MapLayerOptions {
  layer: string
  type: 'area' | 'point'
  /** "auto" leaves out the names of areas that have a marker. */
  labelDisplay?: 'on' | 'auto' | 'off'
  labelType?: 'short' | 'long'
  labelStyle?: string
  animationDuration?: number
  animationOnLayerChange?: string
}

export interface ThematicMapData {
  dataLayers?: MapDataLayer[]
  legend?: LegendData
}

type RowKey = string | number

export interface MapDataLayer {
  id: string
  /** The map layer that the data are on. */
  associatedLayer?: string
  /** The map layer to use if the former does not exist. */
  associatedWith?: string
  dataSelection?: 'single' | 'multiple' | 'none'
  selectedRowKeys?: RowKey | RowKey[] | null
  /** The keys of the areas that are replaced by the areas within them. */
  disclosedRowKeys?: RowKey | RowKey[] | null
  /** The key of the only area that is shown. */
  isolatedRowKey?: RowKey | null
  animationDuration?: number
  animationOnDataChange?: string
  emptyText?: string
  data?: MapDataItem[]
}

/** An area or a marker. Its place is one that the map knows, or a longitude and latitude. */
export interface MapDataItem {
  type: 'area' | 'marker'
  _rowKey?: RowKey
  clientId?: string
  location?: string
  x?: number | string | null
  y?: number | string | null
  color?: string
  opacity?: number | string
  fillPattern?: string
  gradientEffects?: Switch
  /** For markers. */
  shape?: string
  scaleX?: number | string
  scaleY?: number | string
  source?: string
  sourceHover?: string
  sourceSelected?: string
  sourceHoverSelected?: string
  label?: string | number
  labelDisplay?: 'on' | 'off'
  labelStyle?: string
  labelPosition?: 'center' | 'top' | 'bottom'
  shortDesc?: string | number
  /** An item with an action can be tapped. */
  action?: string | number
}

/** The options that a caller passes, all of which are optional. */
export type ThematicMapUserOptions = Omit<ThematicMapOptions, 'legend' | 'layout'> & {
  legend?: Partial<ThematicMapOptions['legend']>
  layout?: Partial<ThematicMapOptions['layout']>
}

export const KroThematicMapDefaults = {
  VERSION_1: {
    legend: { position: 'auto', layout: { gapRatio: 1 } },
    layout: { gapRatio: null, legendMaxSize: 0.3, legendGap: 10 },
  } as ThematicMapOptions,

  /** Returns a new record with the caller's options merged over the defaults. */
  calcOptions: (userOptions?: ThematicMapUserOptions | null): ThematicMapOptions =>
    KroJSONUtils.merge(userOptions, KroThematicMapDefaults.VERSION_1) as ThematicMapOptions,

  getGapSize: (map: { getGapRatio(): number }, size: number): number => Math.ceil(size * map.getGapRatio()),
}
KroObj.createSubclass(KroThematicMapDefaults, KroObj, 'KroThematicMapDefaults')
