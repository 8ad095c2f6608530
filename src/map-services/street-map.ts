import { countries } from '../../maps/data/maps/emea.json'
import { project } from '../toolkit/thematic-map/projections.ts'
import { TOWNS } from './towns.ts'

/** A longitude (`x`) and a latitude (`y`), in degrees. */
export interface Place {
  x: number
  y: number
}

/** A point on the flat map, in degrees with `y` growing to the south, or in the element, in pixels. */
type Point = Place

/** How far the pointer may move during a press before the map moves, in pixels. */
const SLOP = 4
const TOWN_ZOOM = 6
/** Beyond this level there is nothing more to see. */
const MAX_ZOOM = 10

/**
 * The map that the stand-ins draw: Europe, Africa and the Middle East with some towns, and markers over them. The user
 * can move and zoom it by touch, mouse and wheel.
 */
export class StreetMap {
  readonly element = document.createElement('div')
  readonly #land = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
  /** The elements on the map, which keep their size when it is zoomed. */
  readonly #standing = new Map<HTMLElement, Point>()
  #middle: Point = { x: 0, y: 0 }
  #zoom = 0

  constructor(place: HTMLElement) {
    this.element.style.cssText =
      'position: relative; width: 100%; height: 100%; overflow: hidden; touch-action: none; background: #cde2ee'
    this.#land.style.cssText = 'position: absolute; width: 100%; height: 100%'
    this.#land.innerHTML = drawLand()
    this.element.append(this.#land)
    for (const [name, town] of Object.entries(TOWNS)) this.add(createLabel(name), town)
    place.append(this.element)
    this.#followPointers()
    new ResizeObserver(() => this.#draw()).observe(this.element)
  }

  get center(): Place {
    return toPlace(this.#middle)
  }

  set center(place: Place) {
    this.#middle = toPoint(place)
    this.#draw()
  }

  get zoom(): number {
    return this.#zoom
  }

  set zoom(level: number) {
    this.#zoom = Math.min(Math.max(level, 1), MAX_ZOOM)
    this.#draw()
  }

  /** Shows the area between two corners, at an integer zoom level. */
  fit(southWest: Place, northEast: Place): void {
    const [from, to] = [toPoint(southWest), toPoint(northEast)]
    const { clientWidth, clientHeight } = this.element
    const scale = 0.85 * Math.min(clientWidth / (to.x - from.x), clientHeight / (from.y - to.y))
    this.#middle = { x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 }
    this.zoom = Math.floor(Math.log2((360 * scale) / 256))
  }

  /** Adds an element to the map, centred on a place. */
  add(element: HTMLElement, place: Place): void {
    const point = toPoint(place)
    this.#standing.set(element, point)
    element.style.position = 'absolute'
    element.style.transform = 'translate(-50%, -50%)'
    this.element.append(element)
    this.#move(element, point)
  }

  remove(element: HTMLElement): void {
    this.#standing.delete(element)
    element.remove()
  }

  /** Returns the place under the mouse. */
  placeAt(mouse: MouseEvent): Place {
    const { x, y } = this.#fromMiddle(mouse)
    return toPlace({ x: this.#middle.x + x / this.#scale, y: this.#middle.y + y / this.#scale })
  }

  /** The number of pixels per degree. */
  get #scale(): number {
    return (256 * 2 ** this.#zoom) / 360
  }

  #draw(): void {
    const { clientWidth, clientHeight } = this.element
    const [width, height] = [clientWidth / this.#scale, clientHeight / this.#scale]
    const { x, y } = this.#middle
    this.#land.setAttribute('viewBox', `${x - width / 2} ${y - height / 2} ${width} ${height}`)
    for (const [element, point] of this.#standing) this.#move(element, point)
  }

  #move(element: HTMLElement, { x, y }: Point): void {
    element.style.left = `calc(50% + ${(x - this.#middle.x) * this.#scale}px)`
    element.style.top = `calc(50% + ${(y - this.#middle.y) * this.#scale}px)`
    element.hidden = element.tagName === 'SPAN' && this.#zoom < TOWN_ZOOM
  }

  #fromMiddle({ clientX, clientY }: { clientX: number; clientY: number }): Point {
    const { x, y, width, height } = this.element.getBoundingClientRect()
    return { x: clientX - x - width / 2, y: clientY - y - height / 2 }
  }

  /** Moves the map so that what was at one point of the element is at another, and zooms in by some levels. */
  #drag(from: Point, to: Point, levels = 0): void {
    const before = this.#scale
    this.#zoom = Math.min(Math.max(this.#zoom + levels, 1), MAX_ZOOM)
    this.#middle = {
      x: this.#middle.x + from.x / before - to.x / this.#scale,
      y: this.#middle.y + from.y / before - to.y / this.#scale,
    }
    this.#draw()
  }

  #followPointers(): void {
    const { element } = this
    const pressed = new Map<number, Point>()
    element.addEventListener('pointerdown', event => pressed.set(event.pointerId, this.#fromMiddle(event)))
    element.addEventListener('pointermove', event => {
      const from = pressed.get(event.pointerId)
      const to = this.#fromMiddle(event)
      if (!from || (!element.hasPointerCapture(event.pointerId) && distance(from, to) < SLOP)) return
      // From now on, the press no longer belongs to a marker.
      element.setPointerCapture(event.pointerId)
      pressed.set(event.pointerId, to)
      const other = [...pressed].find(([id]) => id !== event.pointerId)?.[1]
      if (other)
        this.#drag(
          between(from, other),
          between(to, other),
          Math.log2(distance(to, other) / distance(from, other)),
        )
      else this.#drag(from, to)
    })
    for (const end of ['pointerup', 'pointercancel'] as const) {
      element.addEventListener(end, ({ pointerId }) => pressed.delete(pointerId))
    }
    element.addEventListener('wheel', event => {
      event.preventDefault()
      const point = this.#fromMiddle(event)
      this.#drag(point, point, -event.deltaY / 240)
    })
  }
}

/** Creates the label of a town. It is placed below the town, where no marker covers it. */
function createLabel(name: string): HTMLElement {
  const label = document.createElement('span')
  label.textContent = name
  label.style.cssText = 'color: #5f6b77; font: 11px sans-serif; padding-top: 34px; pointer-events: none'
  return label
}

/** Draws the land with the outlines of a base map, which have units of their own. */
function drawLand(): string {
  const [x, y] = project(0, 0, 'emea')!
  const unitsPerDegree = (project(90, 0, 'emea')![0] - x) / 90
  // A relative "m" would start each outline where the previous one ends.
  const outline = Object.values(countries.outlines)
    .map(path => path.replace('m', 'M'))
    .join('')
  return `<path d="${outline}" transform="scale(${1 / unitsPerDegree}) translate(${-x} ${-y})"
    fill="#f7f4ec" stroke="#c9c2b4" vector-effect="non-scaling-stroke"/>`
}

const toRadians = (degrees: number) => (degrees * Math.PI) / 180
const toDegrees = (radians: number) => (radians * 180) / Math.PI

/** The Mercator projection and its inverse. */
const toPoint = ({ x, y }: Place): Point => ({ x, y: -toDegrees(Math.asinh(Math.tan(toRadians(y)))) })
const toPlace = ({ x, y }: Point): Place => ({ x, y: toDegrees(Math.atan(Math.sinh(toRadians(-y)))) })

const distance = (from: Point, to: Point) => Math.hypot(to.x - from.x, to.y - from.y)
const between = (from: Point, to: Point) => ({ x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 })
