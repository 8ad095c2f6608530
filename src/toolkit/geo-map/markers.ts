import { KroMapActionEvent, KroSelectionEvent, KroWhenShown } from '#toolkit'
import type { KroGeographicMap } from './geographic-map.ts'
import type { Bounds, MapView, MarkerListeners, Pictures, Place } from './map-view.ts'
import { type GeographicMapData, type MarkerParams, readPoints } from './points.ts'

/** A point of the data. It may not be on the map yet. */
export class MapMarker {
  params: MarkerParams
  selected = false
  /** Which of its pictures is shown. */
  look: keyof Pictures = 'source'
  /** The marker of the service and its current picture. Undefined until the place is known. */
  shown: { marker: unknown; picture: string; place: Place } | undefined

  constructor(params: MarkerParams) {
    this.params = params
  }

  get rowKey(): unknown {
    return this.params.rowKey
  }
}

/** Updates the markers on a service's map when the data change, and handles the user's input. */
export class Markers {
  readonly #map: KroGeographicMap
  readonly #view: MapView
  #markers = new Map<string, MapMarker>()
  readonly #answers = new Map<string, Promise<Place | undefined>>()
  /** What the map shows: its first markers. It stays where it is when others are added, until its width changes. */
  #bounds: Bounds | undefined
  readonly #element: HTMLElement
  /**
   * Whether the user has touched the map with its first markers. Then it stays where they want it, as some places are
   * found minutes later.
   */
  #isTouched = false
  /** Stops waiting for the map to become visible. */
  #stopWaiting: (() => void) | undefined
  /** Removes the listeners from the element. */
  readonly #end = new AbortController()

  constructor(map: KroGeographicMap, view: MapView, element: HTMLElement) {
    this.#map = map
    this.#view = view
    this.#element = element
    for (const type of ['pointerdown', 'pointerup', 'keydown', 'wheel']) {
      element.addEventListener(type, () => (this.#isTouched = !!this.#bounds), {
        capture: true,
        passive: true,
        signal: this.#end.signal,
      })
    }
  }

  /** Passes only the changes on to the service. */
  update(data: GeographicMapData): void {
    const gone = this.#markers
    const outdated: unknown[] = []
    const takeOff = (marker: MapMarker) => {
      if (marker.shown) outdated.push(marker.shown.marker)
      marker.shown = undefined
      // A removed marker gets no `mouseout` event, so its hover state ends here.
      marker.look = marker.selected ? 'sourceSelected' : 'source'
    }
    this.#markers = new Map()
    for (const [name, params] of readPoints(data, this.#view.pictures)) {
      const marker = gone.get(name) ?? new MapMarker(params)
      gone.delete(name)
      this.#markers.set(name, marker)
      if (!isSameMarker(marker.params, params)) takeOff(marker)
      if (marker.params.selMode !== params.selMode) deselect(marker)
      marker.params = params
      this.#updatePicture(marker)
    }
    for (const marker of gone.values()) {
      takeOff(marker)
      deselect(marker)
    }
    this.#map.selection = this.#map.selection.map(markers => markers.filter(({ selected }) => selected))
    if (outdated.length > 0) this.#view.removeMarkers(outdated, this.#listShown())
    this.#addMissing()
  }

  #listShown(): unknown[] {
    return Array.from(this.#markers.values()).flatMap(({ shown }) => shown?.marker ?? [])
  }

  #addMissing(): void {
    const isFirst = !this.#bounds
    for (const [name, marker] of this.#markers) {
      const { place, address } = marker.params
      if (marker.shown) continue
      if (place) {
        this.#add(marker, place, isFirst)
        continue
      }
      this.#findPlace(address).then(found => {
        // The row may have been removed or changed in the meantime.
        const isAwaited = this.#markers.get(name) === marker && marker.params.address === address
        if (!found || !isAwaited || marker.shown) return
        this.#add(marker, found, isFirst)
        if (isFirst) this.#fit()
      })
    }
    if (isFirst) this.#fit()
  }

  /** Looks up each address only once. */
  #findPlace(address: string): Promise<Place | undefined> {
    let answer = this.#answers.get(address)
    if (!answer) {
      const isNeeded = () =>
        Array.from(this.#markers.values()).some(({ shown, params }) => !shown && params.address === address)
      answer = this.#view.findPlace(address, isNeeded).catch(() => {
        // The next update tries again.
        this.#answers.delete(address)
        return undefined
      })
      this.#answers.set(address, answer)
    }
    return answer
  }

  #add(marker: MapMarker, place: Place, isFirst: boolean): void {
    const picture = marker.params[marker.look]
    const isDropped = isFirst && this.#map.Options.mapOptions.animationOnDisplay === 'auto'
    const look = { place, picture, tooltip: marker.params.tooltip, isDropped }
    marker.shown = { marker: this.#view.addMarker(look, this.#listenersOf(marker)), picture, place }
    if (isFirst) this.#bounds = widen(this.#bounds, place)
  }

  /** Shows all markers that are on the map by now. */
  fitAll(): void {
    let bounds: Bounds | undefined
    for (const { shown } of this.#markers.values()) if (shown) bounds = widen(bounds, shown.place)
    this.#bounds = bounds ?? this.#bounds
    this.#fit()
  }

  /** Moves the map to these bounds. The service cannot fit anything into a hidden map. */
  #fit(): void {
    if (!this.#bounds || this.#map.Options.mapOptions.initialZooming === 'none') return
    this.#stopWaiting?.()
    this.#stopWaiting = KroWhenShown(this.#element, () => {
      if (!this.#isTouched) this.#view.fit(this.#bounds!)
    })
  }

  /** Markers that can be selected do not trigger actions. */
  #listenersOf(marker: MapMarker): MarkerListeners {
    const show = (look: keyof Pictures) => {
      marker.look = look
      this.#updatePicture(marker)
    }
    switch (reactionOf(marker.params)) {
      case 'select':
        return {
          mouseover: () => show(marker.selected ? 'sourceHoverSelected' : 'sourceHover'),
          mouseout: () => show(marker.selected ? 'sourceSelected' : 'source'),
          click: () => this.#toggle(marker),
        }
      case 'act':
        return { click: () => this.#act(marker) }
      default:
        return {}
    }
  }

  #toggle(marker: MapMarker): void {
    const { selMode, dataLayerIdx } = marker.params
    const others = (this.#map.selection[dataLayerIdx] ?? []).filter(other => other !== marker)
    if (selMode === 'single') {
      for (const other of others.splice(0)) {
        deselect(other)
        this.#updatePicture(other)
      }
    }
    marker.selected = !marker.selected
    marker.look = marker.selected ? 'sourceSelected' : 'sourceHover'
    this.#updatePicture(marker)
    const selection = marker.selected ? [...others, marker] : others
    this.#map.selection[dataLayerIdx] = selection
    this.#tell(new KroSelectionEvent(selection), marker)
  }

  #act(marker: MapMarker): void {
    const { clientId, rowKey, action } = marker.params
    this.#tell(new KroMapActionEvent(clientId, rowKey, action), marker)
  }

  #tell(event: KroSelectionEvent | KroMapActionEvent, { params }: MapMarker): void {
    event.addParam('dataLayerIdx', params.dataLayerIdx)
    this.#map.__dispatchEvent(event)
  }

  #updatePicture({ shown, params, look }: MapMarker): void {
    if (!shown || shown.picture === params[look]) return
    shown.picture = params[look]
    this.#view.setPicture(shown.marker, shown.picture)
  }

  /** Responses that arrive later add no markers. The element stays, and may get another map. */
  destroy(): void {
    this.#end.abort()
    this.#stopWaiting?.()
    const markers = this.#listShown()
    this.#markers.clear()
    if (markers.length > 0) this.#view.removeMarkers(markers, [])
  }
}

function deselect(marker: MapMarker): void {
  marker.look = 'source'
  marker.selected = false
}

/** Whether the service's marker can be kept. Only its picture can be changed there. */
function isSameMarker(one: MarkerParams, other: MarkerParams): boolean {
  return (
    one.place?.x === other.place?.x &&
    one.place?.y === other.place?.y &&
    one.address === other.address &&
    one.tooltip === other.tooltip &&
    reactionOf(one) === reactionOf(other)
  )
}

function reactionOf({ selMode, action }: MarkerParams): 'select' | 'act' | 'none' {
  if (selMode !== 'none') return 'select'
  return action ? 'act' : 'none'
}

function widen(bounds: Bounds | undefined, { x, y }: Place): Bounds {
  if (!bounds) return { minX: x, maxX: x, minY: y, maxY: y }
  return {
    minX: Math.min(bounds.minX, x),
    maxX: Math.max(bounds.maxX, x),
    minY: Math.min(bounds.minY, y),
    maxY: Math.max(bounds.maxY, y),
  }
}
