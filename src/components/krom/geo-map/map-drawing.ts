import { KroGeographicMap } from '#geo-map'
import { createBlock, userText, type ZovNode } from '#page'
import type { NodeDrawing } from '../drawing/drawn-tag.ts'
import { Fitting, type Size } from '../drawing/fitting.ts'
import { isSame } from '../drawing/is-same.ts'
import { type MapContents, readContents } from './contents.ts'
import { findMapService, type WaitingMap } from './map-services.ts'
import { type MapSettings, readMapSettings } from './map-settings.ts'

/** A map in its element. It appears when the element is visible and the service is available. */
export class MapDrawing implements NodeDrawing, WaitingMap {
  readonly #element: HTMLElement
  readonly #node: ZovNode
  readonly #fitting: Fitting
  #contents: MapContents
  #drawnSize: Size | undefined
  #isOutdated = true
  #settings: MapSettings = {}
  #map: KroGeographicMap | undefined
  #isDestroyed = false

  constructor(element: HTMLElement, node: ZovNode) {
    this.#element = element
    this.#node = node
    this.#contents = readContents(node)
    this.#fitting = new Fitting(element, { width: 300, height: 200 }, this)
  }

  /** New data are shown on the existing map. Other options need a new map. */
  refresh(): void {
    const { options } = this.#contents
    this.#contents = readContents(this.#node)
    this.#isOutdated = true
    if (!isSame(options, this.#contents.options)) this.#endMap()
    this.measure()
    this.draw()
  }

  measure(): void {
    this.#fitting.measure()
  }

  draw(): void {
    const { size } = this.#fitting
    if (!size || (isSame(size, this.#drawnSize) && !this.#isOutdated)) return
    this.#drawnSize = size
    this.#isOutdated = false
    if (this.#map) this.#map.render(this.#element, this.#contents.data, size.width, size.height)
    else readMapSettings(settings => this.#connect(settings))
  }

  #connect(settings: MapSettings): void {
    if (this.#isDestroyed || this.#map) return
    // The application may have chosen another service while this one was unavailable.
    findMapService(this.#settings).leave(this)
    this.#settings = settings
    findMapService(settings).connect(this, settings)
  }

  begin(): void {
    const { kartexUrl, baseMap } = this.#settings
    const { options } = this.#contents
    this.#map = KroGeographicMap.newInstance(event => this.#contents.hear(event), null, options)
    this.#map.setMapProvider(findMapService(this.#settings).provider)
    if (kartexUrl !== undefined) this.#map.setKartexUrl(kartexUrl)
    if (baseMap !== undefined) this.#map.setBaseMap(baseMap)
    this.#element.replaceChildren()
    this.#isOutdated = true
    this.draw()
  }

  fail(): void {
    const text = createBlock('', userText('MSG_FAILED_TO_LOAD', 'Map API'))
    // Keeps the text from changing the size of the map's element.
    text.style.position = 'absolute'
    this.#element.replaceChildren(text)
  }

  #endMap(): void {
    this.#map?.destroy()
    this.#map = undefined
  }

  destroy(): void {
    this.#isDestroyed = true
    this.#fitting.end()
    findMapService(this.#settings).leave(this)
    this.#endMap()
  }
}
