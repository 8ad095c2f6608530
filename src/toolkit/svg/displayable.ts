import {
  type KroBaseDrawEffect,
  type KroClipPath,
  KroContainer,
  type KroCSSStyle,
  type KroDisplayable,
  KroHtmlKeyboardListenerUtils,
  KroKeyboardEvent,
  type KroMatrix,
  KroObj,
  KroObjDimUtils,
  KroPoint,
  type KroRectangle,
  type KroSvgContext,
  type PlatformObject,
} from '#toolkit'
import { claimClipPath, defineClipPath, releaseClipPath } from './clip-paths.ts'
import {
  type AttributeValue,
  linkElement,
  measureElement,
  ownerOf,
  referenceTo,
  setAttribute,
  transformOf,
  updateAttribute,
} from './elements.ts'
import { KroSvgEventFactory, mouseEventAt } from './events.ts'
import { observeFiltered, unobserveFiltered } from './filter-region.ts'
import { KroSvgFilterUtils } from './filters.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

/**
 * The base of what draws display objects. Up to three elements, each within the one before, stand for an object:
 *
 * - the outer group, made when the object has both a transform and a clip path or effects, which do not move with it
 * - the child group of a shape that holds children
 * - its own element, with the figure
 */
export abstract class KroSvgDisplayable extends KroObj implements PlatformObject {
  declare _id: string | undefined
  declare _elem: SVGGraphicsElement
  declare _outerElem: SVGGElement | undefined
  declare _obj: KroDisplayable
  declare _bVisible: boolean
  declare _pixelHinting: boolean
  declare _cursor: string | undefined
  declare _bMouseEnabled: boolean
  declare _alpha: number
  declare _matrix: KroMatrix | undefined
  declare _cssStyle: KroCSSStyle | undefined
  declare _clipPath: KroClipPath | undefined
  /** The definition of all draw effects together. */
  declare _filter: SVGFilterElement | undefined
  declare _filteredElem: SVGGraphicsElement | undefined
  declare _listened: Listened[] | undefined
  declare _ctrlKeyPressed: boolean
  declare _shiftKeyPressed: boolean

  _Init(id: string | undefined, name: FigureName): void {
    this._id = id || undefined
    this._elem = KroSvgShapeUtils.createElement(name, id)
    linkElement(this._elem, this)
  }

  /** Carries what counts for the object with its children. */
  getElem(): SVGGraphicsElement {
    return this._elem
  }

  /** Stands in the element of the parent. */
  getOuterElem(): SVGGraphicsElement {
    return this._outerElem ?? this.getElem()
  }

  getObj(): KroDisplayable {
    return this._obj
  }

  setObj(obj: KroDisplayable): void {
    this._obj = obj
  }

  getParent(): KroContainer | undefined {
    return this._obj.getParent()
  }

  setParent(parent: KroContainer | undefined): void {
    this._obj.setParent(parent)
  }

  getId(): string | undefined {
    return this._id
  }

  setId(id: string | undefined): void {
    this._id = id || undefined
    setAttribute(this._elem, 'id', this._id)
  }

  getPixelHinting(): boolean {
    return this._pixelHinting
  }

  setPixelHinting(on: boolean): void {
    this._pixelHinting = on
    this._write('shape-rendering', on ? 'crispEdges' : undefined)
  }

  getVisible(): boolean {
    return this._bVisible
  }

  /** What shows has no attribute of its own, so that it hides with its parent. */
  setVisible(visible: boolean): void {
    if (visible === this._bVisible) return
    this._bVisible = visible
    setAttribute(this.getElem(), 'visibility', visible ? undefined : 'hidden')
  }

  getCursor(): string | undefined {
    return this._cursor
  }

  setCursor(cursor: string | undefined): void {
    this._cursor = cursor
    updateAttribute(this.getElem(), 'cursor', cursor || undefined)
  }

  isMouseEnabled(): boolean {
    return this._bMouseEnabled
  }

  setMouseEnabled(enabled: boolean): void {
    this._bMouseEnabled = enabled
    updateAttribute(this.getElem(), 'pointer-events', enabled ? undefined : 'none')
  }

  getCSSStyle(): KroCSSStyle | undefined {
    return this._cssStyle
  }

  /** Some shapes draw from it too. */
  setCSSStyle(style: KroCSSStyle | undefined): void {
    this._cssStyle = style
  }

  getAlpha(): number {
    return this._alpha
  }

  setAlpha(alpha: number): void {
    const opacity = alpha < 0.00001 ? 0 : alpha
    if (opacity === this._alpha) return
    this._alpha = opacity
    setAttribute(this.getElem(), 'opacity', opacity)
  }

  setMatrix(matrix: KroMatrix | undefined): void {
    if (matrix === this._matrix) return
    this._matrix = matrix
    this._writeTransform()
  }

  /** A clip path that cannot be used changes nothing. */
  setClipPath(clipPath: KroClipPath | undefined): void {
    if (clipPath === this._clipPath) return
    const reference = clipPath && claimClipPath(clipPath, this)
    if (clipPath && !reference) return
    if (this._clipPath) releaseClipPath(this._clipPath, this)
    this._clipPath = clipPath
    if (clipPath && this._getTransform()) this._createOuterGroupElem()
    setAttribute(this.getOuterElem(), 'clip-path', reference)
  }

  /** Defines a clip path that other drawings refer to. */
  addClipPath(clipPath: KroClipPath, context: KroSvgContext): boolean {
    return !!defineClipPath(clipPath, context)
  }

  applyDrawEffects(effects: KroBaseDrawEffect[] | undefined): void {
    if (this._filter) {
      this._filter.remove()
      this._filter = undefined
      this._filteredElem!.removeAttribute('filter')
      unobserveFiltered(this._filteredElem!)
      this._filteredElem = undefined
    }
    if (!effects?.length) return
    if (this._getTransform()) this._createOuterGroupElem()
    this._filter = KroSvgFilterUtils.createFilter(effects)
    this._getContext().appendDefs(this._filter)
    this._filteredElem = this.getOuterElem()
    this._filteredElem.setAttribute('filter', referenceTo(this._filter.id))
    observeFiltered(this._filteredElem)
  }

  /** The browser knows the bulge of a curve, but measures only what it renders. */
  getDimensions(): KroRectangle | undefined {
    return measureElement(this.getElem()) ?? KroObjDimUtils.getDimensions(this)
  }

  localToStage(point: KroPoint): KroPoint {
    return this._obj.getPathToStage().reduce((p, obj) => obj.getMatrix().transformPoint(p), point)
  }

  stageToLocal(point: KroPoint): KroPoint {
    return this._obj.getPathToStage().reduceRight((p, obj) => {
      const inverse = obj.getMatrix().clone()
      inverse.invert()
      return inverse.transformPoint(p)
    }, point)
  }

  /** The copy is no display object: its container has no children. */
  createCopy(): KroContainer {
    const copy = this.getElem().cloneNode(true) as SVGGraphicsElement
    for (const elem of copy.querySelectorAll('*')) {
      elem.setAttribute('pointer-events', 'none')
      elem.removeAttribute('id')
    }
    const container = new KroContainer(this._getContext(), 'clonedContainer')
    ;(container.getImpl() as unknown as KroSvgDisplayable).getElem().append(copy)
    return container
  }

  /** Elements take no key events: the one that holds the drawing listens for them. */
  addListener(type: string, capture: boolean): void {
    if (isKeyEvent(type)) {
      const host = this._getHost()
      if (!host) return
      KroHtmlKeyboardListenerUtils.addTarget(host, this)
      host.addEventListener(type, KroHtmlKeyboardListenerUtils.getListener(capture), capture)
      return
    }
    this._listened ??= []
    if (this._listened.some(entry => entry.type === type && entry.capture === capture)) return
    this._listened.push({ type, capture })
    listen(this.getElem(), type, capture)
  }

  removeListener(type: string, capture: boolean): void {
    this._listened = this._listened?.filter(entry => entry.type !== type || entry.capture !== capture)
    stopListening(this.getElem(), type, capture)
  }

  dispatchDisplayableEvent(type: string, param?: string): void {
    if (isKeyEvent(type)) this._dispatchKeyEvent(type, Number.parseInt(param ?? '', 10))
    else if (MOUSE_EVENTS.includes(type)) this._dispatchMouseEvent(type)
  }

  /** At the top left corner of the object; nothing for one that is not shown. */
  _dispatchMouseEvent(type: string): void {
    const box = this._obj.getDimensions()
    if (!box) return
    const corner = this.localToStage(new KroPoint(box.x, box.y))
    this.getElem().dispatchEvent(mouseEventAt(type, this._getContext().getStage(), corner))
  }

  /** Control and shift stay down until their keys come up. */
  _dispatchKeyEvent(type: string, keyCode: number): void {
    const isDown = type === 'keydown'
    if (keyCode === KroKeyboardEvent.CONTROL) this._ctrlKeyPressed = isDown
    if (keyCode === KroKeyboardEvent.SHIFT) this._shiftKeyPressed = isDown
    const modifiers = { ctrlKey: this._ctrlKeyPressed, shiftKey: this._shiftKeyPressed }
    const event = new KeyboardEvent(type, { bubbles: true, cancelable: true, keyCode, ...modifiers })
    const host = this._getHost()
    if (host) KroHtmlKeyboardListenerUtils.getListener(false).call(host, event)
  }

  _getContext(): KroSvgContext {
    return this._obj.getContext() as KroSvgContext
  }

  _getHost(): HTMLElement | null {
    return this._getContext()._root.parentElement
  }

  /** Writes an attribute of the figure itself where its value changes. */
  _write(name: string, value: AttributeValue): void {
    if (value == null || this._elem.getAttribute(name) !== String(value)) this._set(name, value)
  }

  /** For figures that more than one element shows. */
  _set(name: string, value: AttributeValue): void {
    setAttribute(this._elem, name, value)
  }

  _writeTransform(): void {
    if (this._clipPath) this._createOuterGroupElem()
    updateAttribute(this.getElem(), 'transform', this._getTransform())
  }

  _getTransform(): string | undefined {
    return this._matrix && transformOf(this._matrix)
  }

  _createOuterGroupElem(): void {
    if (this._outerElem) return
    const elem = this.getElem()
    this._outerElem = KroSvgShapeUtils.createElement('g', this._id && `${this._id}_outer`)
    linkElement(this._outerElem, this)
    elem.replaceWith(this._outerElem)
    this._outerElem.append(elem)
    moveAttributes(elem, this._outerElem, ['clip-path'])
  }

  /** Lets another element of the object take over these attributes, its events and its filter. */
  _handOver(from: SVGGraphicsElement, to: SVGGraphicsElement, attributes: readonly string[]): void {
    moveAttributes(from, to, attributes)
    for (const { type, capture } of this._listened ?? []) {
      stopListening(from, type, capture)
      listen(to, type, capture)
    }
    if (this._filteredElem !== from) return
    unobserveFiltered(from)
    observeFiltered(to)
    this._filteredElem = to
  }
}
KroObj.createSubclass(KroSvgDisplayable, KroObj, 'KroSvgDisplayable')

// Most objects never change these. There are thousands of objects, and every field of theirs takes time.
Object.assign(KroSvgDisplayable.prototype, {
  _bVisible: true,
  _pixelHinting: false,
  _bMouseEnabled: true,
  _alpha: 1,
  _ctrlKeyPressed: false,
  _shiftKeyPressed: false,
})

export type FigureName =
  'circle' | 'ellipse' | 'g' | 'image' | 'line' | 'path' | 'polygon' | 'polyline' | 'rect' | 'text'

function moveAttributes(from: Element, to: Element, names: readonly string[]): void {
  for (const name of names) {
    const value = from.getAttribute(name)
    if (!value) continue
    from.removeAttribute(name)
    to.setAttribute(name, value)
  }
}

interface Listened {
  type: string
  capture: boolean
}

const MOUSE_EVENTS = ['click', 'mouseover', 'mouseout', 'mousemove']

function isKeyEvent(type: string): boolean {
  return type === 'keydown' || type === 'keyup'
}

/** Who hears the end of a touch hears it when it is cancelled too. */
function nativeTypes(type: string): string[] {
  return type === 'touchend' ? [type, 'touchcancel'] : [type]
}

function listen(elem: SVGElement, type: string, capture: boolean): void {
  for (const native of nativeTypes(type)) elem.addEventListener(native, LISTENERS[`${capture}`], capture)
}

function stopListening(elem: SVGElement, type: string, capture: boolean): void {
  for (const native of nativeTypes(type)) elem.removeEventListener(native, LISTENERS[`${capture}`], capture)
}

/** One listener for each phase, so that no element has two. */
const LISTENERS = {
  true: (event: Event) => deliver(event, true),
  false: (event: Event) => deliver(event, false),
}

function deliver(event: Event, capture: boolean): void {
  const obj = ownerOf(event.currentTarget)!.getObj()
  obj.FireListener(KroSvgEventFactory.newEvent(event, obj.getContext()), capture)
}
