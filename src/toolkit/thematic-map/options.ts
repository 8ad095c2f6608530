import type { LegendData, LegendUserOptions } from '#legend'
import { KroJSONUtils, KroObj } from '#toolkit'

type Switch = 'auto' | 'none'

/** What a page says of a map. Styles are inline CSS, times milliseconds. */
export interface ThematicMapOptions {
  /** The name of a built-in base map, or the id of the custom one. */
  basemap?: string
  /** The file of a custom base map, and its root element. */
  source?: string
  customBasemap?: string | null
  /** The area layers, the first on the ground: the last one shows, the others once it is drilled. */
  layers?: MapLayerOptions[]
  zooming?: Switch
  panning?: Switch
  /** "auto" begins with what the data are about, anything else with the whole map. */
  initialZooming?: Switch
  /** "auto" names the place before the text of the data, "shortDescOnly" does not. */
  tooltipDisplay?: Switch | 'shortDescOnly'
  animationDuration?: number
  /** Names of transitions. */
  animationOnDisplay?: string
  animationOnMapChange?: string
  /** How areas look that have no data, and the names of areas. */
  areaLayerStyle?: string
  /** The borders of areas that have data. */
  areaStyles?: { area?: { 'border-color'?: string; 'border-width'?: string } }
  hoverStyle?: string
  selectStyle?: string
  markerStyle?: { 'background-color'?: string; opacity?: string | number; textStyle?: string }
  legend: LegendUserOptions & { position: string }
  layout: {
    /** Of gaps, to their full size; without it that follows from the size of the map. */
    gapRatio: number | null
    /** How much of the room the legend takes at most. */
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
  /** The layer that it lies on. */
  associatedLayer?: string
  /** The one to take where the former is missing. */
  associatedWith?: string
  dataSelection?: 'single' | 'multiple' | 'none'
  selectedRowKeys?: RowKey | RowKey[] | null
  /** Of the areas that show what lies within them. */
  disclosedRowKeys?: RowKey | RowKey[] | null
  /** Of the only area to be seen. */
  isolatedRowKey?: RowKey | null
  animationDuration?: number
  animationOnDataChange?: string
  emptyText?: string
  data?: MapDataItem[]
}

/** An area or a marker. It stands at a place that the map knows, or at a longitude and latitude. */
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
  /** Of a marker. */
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
  /** With an action the item can be tapped. */
  action?: string | number
}

/** What a caller gives: any part of the options. */
export type ThematicMapUserOptions = Omit<ThematicMapOptions, 'legend' | 'layout'> & {
  legend?: Partial<ThematicMapOptions['legend']>
  layout?: Partial<ThematicMapOptions['layout']>
}

export const KroThematicMapDefaults = {
  VERSION_1: {
    legend: { position: 'auto', layout: { gapRatio: 1 } },
    layout: { gapRatio: null, legendMaxSize: 0.3, legendGap: 10 },
  } as ThematicMapOptions,

  /** The caller's options over the defaults, as a new record. */
  calcOptions: (userOptions?: ThematicMapUserOptions | null): ThematicMapOptions =>
    KroJSONUtils.merge(userOptions, KroThematicMapDefaults.VERSION_1) as ThematicMapOptions,

  getGapSize: (map: { getGapRatio(): number }, size: number): number => Math.ceil(size * map.getGapRatio()),
}
KroObj.createSubclass(KroThematicMapDefaults, KroObj, 'KroThematicMapDefaults')
