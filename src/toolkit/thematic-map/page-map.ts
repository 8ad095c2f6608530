import { KroLegend, type LegendData, type LegendUserOptions } from '#legend'
import {
  type ComponentCallback,
  KroContainer,
  type KroContext,
  KroLayoutUtils,
  KroObj,
  KroRectangle,
  KroStyleUtils,
  type KroXmlNode,
  KroXmlParser,
} from '#toolkit'
import { KroThematicMapJsonToXmlConverter } from './document/json-to-xml.ts'
import {
  KroThematicMapDefaults,
  type ThematicMapData,
  type ThematicMapOptions,
  type ThematicMapUserOptions,
} from './options.ts'
import { KroThematicMap } from './thematic-map.ts'

/** Between the legend and the edges, and between it and the map. */
const LEGEND_GAP = 10

type Side = 'top' | 'bottom' | 'left' | 'right'

/** The map component of a page. It is defined by options and data, and can have a legend. */
export class KroZovThematicMap extends KroContainer {
  declare Options: ThematicMapOptions
  declare Data: ThematicMapData
  /** The root element of a custom base map. */
  declare _basemap: KroXmlNode | undefined
  declare _tmap: KroThematicMap
  /** Is moved to make room for a legend above the map, or to the left of it. */
  declare _tmapContainer: KroContainer
  declare _legend: KroLegend | undefined
  declare _width: number
  declare _height: number

  /** The callback is called with (event, map) for every event. The caller adds the map to a stage. */
  static newInstance(
    context: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: ThematicMapUserOptions | null,
  ): KroZovThematicMap {
    const map = new KroZovThematicMap(context, callback, callbackObj)
    map.setOptions(options)
    return map
  }

  constructor(context?: KroContext, callback?: ComponentCallback | null, callbackObj?: unknown) {
    super()
    if (new.target === KroZovThematicMap) this.Init(context!, callback, callbackObj)
  }

  override Init(context: KroContext, callback?: ComponentCallback | null, callbackObj?: unknown): void {
    super.Init(context)
    this._tmap = new KroThematicMap(context, callback, callbackObj)
    this._tmapContainer = new KroContainer(context)
    this._tmapContainer.addChild(this._tmap)
    this.addChild(this._tmapContainer)
    this.Data = {}
    this._width = 0
    this._height = 0
  }

  /** Takes effect with the next `render`. Maps on a canvas are not animated. */
  setOptions(options?: ThematicMapUserOptions | null): void {
    this.Options = KroThematicMapDefaults.calcOptions(options)
    const { customBasemap } = this.Options
    this._basemap = customBasemap ? new KroXmlParser(this.getContext()).parse(customBasemap) : undefined
    if (this.getContext().supportsAnimation()) return
    this.Options.animationOnDisplay = 'none'
    this.Options.animationOnMapChange = 'none'
  }

  /** Without data, the map is rendered again with its current data. */
  render(data?: ThematicMapData | null, width = this._width, height = this._height): void {
    if (data) this.Data = data
    this._width = width
    this._height = height
    const room = new KroRectangle(0, 0, width, height)
    this._renderLegend(room)
    this._tmapContainer.setTranslateX(room.x)
    this._tmapContainer.setTranslateY(room.y)
    const isStill = !this.getContext().supportsAnimation()
    const { convertJsonToXml } = KroThematicMapJsonToXmlConverter
    const root = convertJsonToXml(this.Data, this.Options, isStill, this._basemap)
    this._tmap.render(root, room.w, room.h)
  }

  /** Draws the legend, and reduces the room for the map accordingly. */
  _renderLegend(room: KroRectangle): void {
    this._legend?.discard()
    this._legend = undefined
    const { title, sections } = this.Data.legend ?? {}
    const { position, ...options } = this.Options.legend
    if (position === 'none' || !sections?.some(section => section)) return

    const side = findSide(position, options.scrolling)
    const isBeside = side === 'left' || side === 'right'
    const { gapRatio: _, ...layout } = options.layout ?? {}
    const data: LegendData = { title, sections }
    const legendOptions: LegendUserOptions = {
      ...options,
      layout: { ...layout, gapRatio: this.getGapRatio() },
      hideAndShowBehavior: 'none',
      rolloverBehavior: 'none',
      orientation: isBeside ? 'vertical' : 'horizontal',
    }
    const legend = KroLegend.newInstance(this.getContext(), null, null, legendOptions)
    const inner = new KroRectangle(LEGEND_GAP, LEGEND_GAP, room.w - 2 * LEGEND_GAP, room.h - 2 * LEGEND_GAP)
    const share = this.Options.layout.legendMaxSize
    const { width, height } = legend.getPreferredSize(
      data,
      isBeside ? share * inner.w : inner.w,
      isBeside ? inner.h : share * inner.h,
    )
    legend.render(data, width, height)
    this.addChild(legend)
    this._legend = legend
    const gap = KroThematicMapDefaults.getGapSize(this, this.Options.layout.legendGap)
    KroLayoutUtils.position(inner, side, legend, width, height, gap)
    if (side === 'top') room.y += height + LEGEND_GAP
    if (side === 'left') room.x += width + LEGEND_GAP
    if (isBeside) room.w -= width + LEGEND_GAP
    else room.h -= height + LEGEND_GAP
  }

  getGapRatio(): number {
    return KroLayoutUtils.getGapRatio(this.Options.layout.gapRatio, this._width, this._height)
  }

  override destroy(): void {
    this._legend?.destroy()
    super.destroy()
  }
}
KroObj.createSubclass(KroZovThematicMap, KroContainer, 'KroZovThematicMap')

function findSide(position: string, scrolling: unknown): Side {
  const isR2L = KroStyleUtils.isLocaleR2L()
  const resolved = position === 'auto' ? (scrolling === 'asNeeded' ? 'end' : 'bottom') : position
  if (resolved === 'start') return isR2L ? 'right' : 'left'
  if (resolved === 'end') return isR2L ? 'left' : 'right'
  return resolved as Side
}
