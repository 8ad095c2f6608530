import type { ZovNode } from '#page'
import type { MapDataItem, MapDataLayer } from '#thematic-map'
import {
  type AttributeGroupReference,
  type AttributeGroups,
  placeValues,
  readAttributeGroups,
  readLooks,
} from '../attribute-groups.ts'
import { readGiven } from '../attributes.ts'
import { findLocations, readPictures } from '../data-layer.ts'
import { findAction } from '../item-action.ts'
import { getItemId } from '../item-id.ts'
import type { MapStyle } from './options.ts'

/** Reads the data of one map. */
export class DataReader {
  readonly attributeGroups: AttributeGroups = new Map()
  /** The nodes of the data layers and their items by id, to find out where the user has done something. */
  readonly nodes = new Map<string, ZovNode>()
  /** Whether any marker is at a place that the base map knows by name. */
  hasNamedPoints = false
  readonly #markerStyle: MapStyle['marker']
  readonly #itemsInGroups: { item: MapDataItem; references: AttributeGroupReference[] }[] = []

  constructor({ marker }: MapStyle) {
    this.#markerStyle = marker
  }

  readMap(map: ZovNode): MapDataLayer[] {
    const layers = this.#readDataLayers(map)
    placeValues(map, this.attributeGroups)
    for (const { item, references } of this.#itemsInGroups) {
      const { color, shape } = readLooks(references)
      item.color ??= color
      if (shape) item.shape = shape
    }
    return layers
  }

  /** Reads the data layers of a map, or of one of its layers. */
  #readDataLayers(holder: ZovNode): MapDataLayer[] {
    return holder.getChildren().flatMap(node => {
      if (!node.isRendered()) return []
      switch (node.getTag().getName()) {
        case 'areaLayer':
          return this.#readDataLayers(node)
        case 'areaDataLayer':
          return [this.#readAreas(node, holder)]
        case 'pointDataLayer':
          return [this.#readPoints(node, holder)]
        default:
          return []
      }
    })
  }

  #readAreas(node: ZovNode, holder: ZovNode): MapDataLayer {
    const { disclosedRowKey: disclosedRowKeys, ...others } = readGiven(
      node,
      'disclosedRowKey',
      'isolatedRowKey',
    )
    return {
      ...this.#readCommon(node, holder),
      ...others,
      disclosedRowKeys,
      data: findLocations(node, 'areaLocation').flatMap(location => {
        const { name } = readGiven(location, 'name')
        return location.getChildren().flatMap(item => this.#readItem(item, location, { location: name }))
      }),
    }
  }

  #readPoints(node: ZovNode, holder: ZovNode): MapDataLayer {
    return {
      ...this.#readCommon(node, holder),
      ...(holder.getTag().getName() === 'areaLayer' && { associatedWith: node.getAttribute('layer') }),
      data: findLocations(node, 'pointLocation').flatMap(location => {
        const [item] = location.getChildren()
        if (!item) return []
        const { pointName, pointX: x, pointY: y } = readGiven(location, 'pointName', 'pointX', 'pointY')
        if (pointName) this.hasNamedPoints = true
        return this.#readItem(item, location, pointName ? { location: pointName } : { x, y })
      }),
    }
  }

  #readCommon(node: ZovNode, holder: ZovNode): MapDataLayer {
    this.nodes.set(node.getId(), node)
    return {
      id: node.getId(),
      associatedLayer: holder.getAttribute('layer'),
      ...readGiven(
        node,
        'animationDuration',
        'animationOnDataChange',
        'selectedRowKeys',
        'dataSelection',
        'emptyText',
      ),
    }
  }

  #readItem(node: ZovNode, location: ZovNode, place: Partial<MapDataItem>): MapDataItem[] {
    if (!node.isRendered()) return []
    const clientId = getItemId(node, location)
    this.nodes.set(clientId, node)
    const rowKey = location.getStampKey()
    const isMarker = node.getTag().getName() === 'marker' || location.getTag().getName() === 'pointLocation'
    const item: MapDataItem = {
      ...place,
      type: isMarker ? 'marker' : 'area',
      clientId,
      _rowKey: rowKey,
      ...this.#readLooks(node, isMarker),
      action: findAction(node, rowKey),
    }
    this.#itemsInGroups.push({ item, references: readAttributeGroups(this.attributeGroups, node) })
    return [item]
  }

  #readLooks(node: ZovNode, isMarker: boolean): Partial<MapDataItem> {
    const { type, scaleX, scaleY } = this.#markerStyle
    const { fillColor, gradientEffect, value, ...own } = readGiven(node, ...LOOKS)
    return {
      ...(isMarker && { shape: type, scaleX, scaleY }),
      ...own,
      ...readPictures(node),
      color: fillColor,
      gradientEffects: gradientEffect,
      label: value,
    }
  }
}

const LOOKS = [
  'fillColor',
  'fillPattern',
  'gradientEffect',
  'opacity',
  'shape',
  'scaleX',
  'scaleY',
  'labelDisplay',
  'labelStyle',
  'labelPosition',
  'value',
  'shortDesc',
] as const
