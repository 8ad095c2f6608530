import {
  KroCSSStyle,
  KroImage,
  KroImageLoader,
  KroMarker,
  KroMarkerUtils,
  type KroPoint,
  KroShowPopupBehavior,
  type KroXmlNode,
  type MarkerShape,
} from '#toolkit'
import { KroBaseMapManager } from '../base-map-manager.ts'
import type { MapDrawing } from '../drawing.ts'
import { KroMapAreaLayer } from '../layers/area-layer.ts'
import type { KroMapDataLayer, RowReader } from '../layers/data-layer.ts'
import { type AreaStates, KroMapDataArea } from '../objects/data-area.ts'
import { KroMapDataImage } from '../objects/data-image.ts'
import { KroMapDataMarker } from '../objects/data-marker.ts'
import type { DataObjectArgs, KroMapDataObject } from '../objects/data-object.ts'
import { KroMapDataPoint } from '../objects/data-point.ts'
import type { KroThematicMap } from '../thematic-map.ts'
import type { MapRow } from './map-row.ts'
import { readNumber } from './settings.ts'

/** Creates and updates the objects that draw the rows of a document. */
export class DataObjectReader implements RowReader {
  readonly #map: KroThematicMap
  readonly #drawing: MapDrawing
  readonly #states: AreaStates
  #popups: KroShowPopupBehavior[] = []

  constructor(map: KroThematicMap, drawing: MapDrawing, states: AreaStates) {
    this.#map = map
    this.#drawing = drawing
    this.#states = states
  }

  /** Reads the popups that all rows of a layer open. A popup that is aligned to a style is placed beside its row. */
  startLayer(layer: KroXmlNode): void {
    const [styles] = layer.getElementsByTagName('styles') ?? []
    this.#popups = (layer.getElementsByTagName('spb') ?? []).map(node => {
      const popup = KroShowPopupBehavior.newInstance(node)
      const alignId = popup.getAlignId()
      if (!styles?.getChildNodes().some(style => style.getAttribute('id') === alignId)) return popup
      return new KroShowPopupBehavior(popup.getPopupId(), popup.getTriggerType(), undefined, popup.getAlign())
    })
  }

  newObject(row: MapRow, layer: KroMapDataLayer): KroMapDataObject | undefined {
    const args: DataObjectArgs = [layer, row.rowKey, row.get('clientId'), row.areaId]
    const mapLayer = layer.getMapLayer()
    if (row.kind === 'area') {
      const area = mapLayer instanceof KroMapAreaLayer ? mapLayer.getAreaShape(row.areaId!) : undefined
      return area && new KroMapDataArea(area, this.#states, ...args)
    }
    const place = this.#findPlace(row, mapLayer.getLayerName())
    if (!place) return undefined
    if (row.kind === 'marker') return new KroMapDataMarker(this.#newMarker(row), place, ...args)
    const image = new KroMapDataImage(this.#newImage(row), place, ...args)
    KroImageLoader.loadImage(this.#map.getContext(), row.getLook('url')!, size => image.onImageLoaded(size))
    return image
  }

  /** Returns the position of a city, the centre of an area, or the given point of the map. */
  #findPlace(row: MapRow, layerName: string): KroPoint | undefined {
    const { areaId } = row
    if (areaId) {
      const { places, settings } = this.#drawing
      const { mapName, isCustom } = settings
      if (isCustom) return places.get(areaId)?.point
      const { getCityCoordinates, getAreaCenter } = KroBaseMapManager
      return getCityCoordinates(mapName, areaId) ?? getAreaCenter(mapName, layerName, areaId)
    }
    return row.getPoint()
  }

  #newMarker(row: MapRow): KroMarker {
    const size = KroMapDataMarker.DEFAULT_MARKER_SIZE
    const [scaleX, scaleY] = (['scaleX', 'scaleY'] as const).map(name => {
      return readNumber(row.getLook(name)) || 1
    }) as [number, number]
    const box = [(-size * scaleX) / 2, (-size * scaleY) / 2, size, size] as const
    return new KroMarker(this.#map.getContext(), this.#findShape(row), ...box, undefined, scaleX, scaleY)
  }

  /** Returns pictures, a built-in shape, or one that the document defines. */
  #findShape(row: MapRow): MarkerShape {
    if (row.get('source')) {
      return ['source', 'sourceSelected', 'sourceHover', 'sourceHoverSelected'].map(
        name => row.get(name) ?? '',
      )
    }
    const name = row.getLook('shapeType') ?? KroMapDataMarker.DEFAULT_MARKER_SHAPE
    const shape = KroMarker.convertShapeString(name)
    if (shape !== KroMarker.NONE) return shape
    const definitions = row.getStyleElement().getElementsByTagName('markerDef') ?? []
    const definition = definitions.find(node => node.getAttribute('id') === name)
    if (definition) KroMarkerUtils.createMarkerDef(this.#map.getContext(), definition)
    return name
  }

  #newImage(row: MapRow): KroImage {
    const style = new KroCSSStyle(row.getLook('inlineStyle'))
    const [width, height] = ['width', 'height'].map(name => readNumber(style.getStyle(name)))
    return new KroImage(this.#map.getContext(), row.getLook('url'), 0, 0, width, height)
  }

  update(obj: KroMapDataObject, row: MapRow): void {
    obj._setId(row.rowKey!)
    if (obj instanceof KroMapDataPoint && !row.areaId) obj._moveTo(row.getPoint()!)
    if (obj instanceof KroMapDataArea) this.#updateArea(obj, row)
    else if (obj instanceof KroMapDataMarker) this.#updateMarker(obj, row)
    obj.setAction(row.get('hasAction') === 'true' ? row.get('action') : undefined)
    obj.setDestination(row.getLook('destination'))
    obj.setDatatip(this.#findTip(obj, row))
    obj.setShowPopupBehaviors(this.#popups)
  }

  #updateArea(obj: KroMapDataArea, row: MapRow): void {
    const { fill, stroke, color } = this.#drawing.looks.ofArea(row.getLook('inlineStyle'))
    obj.Shape.setFill(fill)
    obj.setBorderStroke(stroke)
    obj.setDatatipColor(color)

    const layer = obj.getDataLayer()
    const mapLayer = layer.getMapLayer() as KroMapAreaLayer
    const { labelDisplay, labelType } = mapLayer.getOptions()
    const name = mapLayer.getAreaName(row.areaId!, labelType === 'short' ? 'short' : 'long')
    const ownLabel = this.#findOwnLabel(row)
    obj._setOwnLabel(ownLabel)
    const text = ownLabel || (labelDisplay === 'off' ? undefined : name)
    const ownStyle = row.getLook('labelStyle')
    const style = ownStyle ? this.#drawing.looks.ofLabel(ownStyle) : mapLayer.getOptions().labelStyle
    const label = obj.Shape.getLabel()
    if (text === label?.getText() && (!text || style === label?.getStyle())) return
    obj.Shape.setLabel(text ? mapLayer.newLabel(row.areaId!, text, layer, style) : undefined)
  }

  #updateMarker(obj: KroMapDataMarker, row: MapRow): void {
    const marker = obj.Shape
    const style = row.getLook('inlineStyle')
    if (style && KroMarker.isBuiltInShape(marker.getType())) {
      const { fill, stroke } = this.#drawing.looks.ofMarker(style, marker)
      marker.setFill(fill)
      marker.setStroke(stroke)
    }
    obj.setDatatipColor(this.#drawing.looks.ofArea(style).color)

    const text = this.#findOwnLabel(row)
    const mapLayer = obj.getDataLayer().getMapLayer()
    const ownStyle = row.getLook('labelStyle')
    const labelStyle =
      mapLayer instanceof KroMapAreaLayer && !ownStyle
        ? mapLayer.getOptions().labelStyle
        : this.#drawing.looks.ofLabel(ownStyle)
    obj.setLabel(text ? labelStyle.newText(text) : undefined, row.getLook('labelPosition'))
  }

  #findOwnLabel(row: MapRow): string | undefined {
    return row.getLook('labelDisplay') === 'on' ? row.getLook('label') : undefined
  }

  /** Returns a text such as "France: 12%", or the part of it that is available. */
  #findTip(obj: KroMapDataObject, row: MapRow): string | undefined {
    const { places, settings } = this.#drawing
    const { tooltips, mapName } = settings
    if (tooltips === 'none') return undefined
    const text = row.getLook('shortDesc')
    if (tooltips !== 'auto' || !row.areaId) return text
    const layerName = obj.getDataLayer().getMapLayer().getLayerName()
    const names = [
      places.get(row.areaId)?.name ?? KroBaseMapManager.getCityLabel(mapName, row.areaId),
      KroBaseMapManager.getLongAreaLabel(mapName, layerName, row.areaId),
    ]
    // A city and a county may have the same id.
    const name = row.kind === 'area' ? (names[1] ?? names[0]) : (names[0] ?? names[1])
    return [name, text].filter(part => part).join(': ') || undefined
  }
}
