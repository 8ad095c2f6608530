import {
  type KroBaseDrawEffect,
  type KroClipPath,
  KroContainer,
  KroHtmlKeyboardListenerUtils,
  KroKeyboardEvent,
  type KroMatrix,
  KroObj,
  KroPlatformObject,
  KroPoint,
  type KroRectangle,
  type KroSvgContext,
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
  writeLink,
} from './elements.ts'
import { KroSvgEventFactory, mouseEventAt } from './events.ts'
import { observeFiltered, unobserveFiltered } from './filter-region.ts'
import { KroSvgFilterUtils } from './filters.ts'
import { followTouch } from './lasting-touches.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

/**
 * The base of all platform objects of the SVG back end. An object has up to three nested elements:
 *
 * - an outer group, if it has both a transform and a clip path or effects, which the transform must not affect
 * - a child group, if it is a shape with children
 * - its own element, with the figure
 */
export abstract class KroSvgDisplayable extends KroPlatformObject {
  declare _elem: SVGGraphicsElement
  declare _outerElem: SVGGElement | undefined
  /** The filter for all draw effects together. */
  declare _filter: SVGFilterElement | undefined
  declare _filteredElem: SVGGraphicsElement | undefined
  declare _listened: Listened[] | undefined
  /** The drawing that the object was moved to, if it was created for another one. */
  declare _home: KroSvgContext | undefined
  declare _ctrlKeyPressed: boolean
  declare _shiftKeyPressed: boolean

  override _Init(id?: string, name?: any): void {
    super._Init(id)
    this._elem = KroSvgShapeUtils.createElement(name as FigureName, id)
    linkElement(this._elem, this)
  }

  /** Returns the element with the attributes that apply to the object and its children. */
  getElem(): SVGGraphicsElement {
    return this._elem
  }

  /** Returns the outermost element, which is a child of the parent's element. */
  getOuterElem(): SVGGraphicsElement {
    return this._outerElem ?? this.getElem()
  }

  override setId(id: string | undefined): void {
    super.setId(id)
    setAttribute(this._elem, 'id', this._id)
  }

  override setPixelHinting(on: boolean): void {
    super.setPixelHinting(on)
    this._write('shape-rendering', on ? 'crispEdges' : undefined)
  }

  /** A visible object has no `visibility` attribute, so that it inherits that of its parent. */
  override setVisible(visible: boolean): void {
    if (visible === this._bVisible) return
    super.setVisible(visible)
    setAttribute(this.getElem(), 'visibility', visible ? undefined : 'hidden')
    if (visible) this._writeTransform()
  }

  override setCursor(cursor: string | undefined): void {
    super.setCursor(cursor)
    updateAttribute(this.getElem(), 'cursor', cursor || undefined)
  }

  override setMouseEnabled(enabled: boolean): void {
    super.setMouseEnabled(enabled)
    updateAttribute(this.getElem(), 'pointer-events', enabled ? undefined : 'none')
  }

  override setAlpha(alpha: number): void {
    const former = this._alpha
    super.setAlpha(alpha)
    // On the element with the draw effects, which the browser applies before the opacity.
    if (this._alpha !== former) setAttribute(this.getOuterElem(), 'opacity', this._alpha)
  }

  /** The transform of a hidden object is written when it is shown, since the browser updates styles at every change. */
  override setMatrix(matrix: KroMatrix | undefined): void {
    if (matrix === this._matrix) return
    const isSame = matrix?.equals(this._matrix)
    super.setMatrix(matrix)
    if (!isSame && this._bVisible) this._writeTransform()
  }

  /** Ignores a clip path that cannot be used. */
  override setClipPath(clipPath: KroClipPath | undefined): void {
    if (clipPath === this._clipPath) return
    const reference = clipPath && claimClipPath(clipPath, this)
    if (clipPath && !reference) return
    if (this._clipPath) releaseClipPath(this._clipPath, this)
    super.setClipPath(clipPath)
    if (clipPath && this._getTransform()) this._createOuterGroupElem()
    setAttribute(this.getOuterElem(), 'clip-path', reference)
  }

  /** Defines a clip path in a drawing, without using it. */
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
    this._getHome().appendDefs(this._filter)
    this._filteredElem = this.getOuterElem()
    this._filteredElem.setAttribute('filter', referenceTo(this._filter.id))
    observeFiltered(this._filteredElem)
  }

  /** The browser also measures the bulge of curves, but only if it renders the object. */
  override getDimensions(): KroRectangle {
    return measureElement(this.getElem()) ?? super.getDimensions()
  }

  /** Copies only the elements: the container has no display objects as children. */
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

  /** SVG elements get no key and focus events here. The element that contains the drawing listens for them. */
  addListener(type: string, capture: boolean): void {
    if (isKeyEvent(type) || type === 'focus' || type === 'blur') {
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

  /** Dispatches a mouse event at the top left corner of the object. */
  _dispatchMouseEvent(type: string): void {
    const box = this._obj.getDimensions()
    const corner = this.localToStage(new KroPoint(box.x, box.y))
    this.getElem().dispatchEvent(mouseEventAt(type, this._getContext().getStage(), corner))
  }

  /** Control and shift stay pressed until the `keyup` of their own keys. */
  _dispatchKeyEvent(type: string, keyCode: number): void {
    const isDown = type === 'keydown'
    if (keyCode === KroKeyboardEvent.CONTROL) this._ctrlKeyPressed = isDown
    if (keyCode === KroKeyboardEvent.SHIFT) this._shiftKeyPressed = isDown
    const modifiers = { ctrlKey: this._ctrlKeyPressed, shiftKey: this._shiftKeyPressed }
    const event = new KeyboardEvent(type, { bubbles: true, cancelable: true, keyCode, ...modifiers })
    const host = this._getHost()
    if (host) KroHtmlKeyboardListenerUtils.getListener(false).call(host, event)
  }

  override _getContext(): KroSvgContext {
    return this._obj.getContext() as KroSvgContext
  }

  /** Returns the drawing with the definitions that the object refers to. */
  _getHome(): KroSvgContext {
    return this._home ?? this._getContext()
  }

  /** Moves the definitions to the new drawing, since the former one may be removed from the page. */
  _moveTo(home: KroSvgContext): void {
    const clipPath = this._clipPath
    if (clipPath) this.setClipPath(undefined)
    this._home = home
    if (clipPath) this.setClipPath(clipPath)
    if (this._filter) home.appendDefs(this._filter)
  }

  _getHost(): HTMLElement | null {
    return this._getContext()._root.parentElement
  }

  /** Writes an attribute of the figure itself if its value changes. */
  _write(name: string, value: AttributeValue): void {
    if (value == null || this._elem.getAttribute(name) !== String(value)) this._set(name, value)
  }

  /** Overridden by figures that consist of several elements. */
  _set(name: string, value: any): void {
    if (name === 'href') writeLink(this._elem, value ?? '')
    else setAttribute(this._elem, name, value)
  }

  _writeTransform(): void {
    if (this._clipPath) this._createOuterGroupElem()
    setAttribute(this.getElem(), 'transform', this._getTransform())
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
    moveAttributes(elem, this._outerElem, ['clip-path', 'opacity'])
  }

  /** Moves the given attributes, the event listeners and the filter to another element of the object. */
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
KroObj.createSubclass(KroSvgDisplayable, KroPlatformObject, 'KroSvgDisplayable')

Object.assign(KroSvgDisplayable.prototype, { _ctrlKeyPressed: false, _shiftKeyPressed: false })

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

/** Listeners for the end of a touch are also called when it is cancelled. */
function nativeTypes(type: string): string[] {
  return type === 'touchend' ? [type, 'touchcancel'] : [type]
}

function listen(elem: SVGElement, type: string, capture: boolean): void {
  for (const native of nativeTypes(type)) elem.addEventListener(native, LISTENERS[`${capture}`], capture)
}

function stopListening(elem: SVGElement, type: string, capture: boolean): void {
  for (const native of nativeTypes(type)) elem.removeEventListener(native, LISTENERS[`${capture}`], capture)
}

/** Shared by all elements, so that adding a listener twice has no effect. */
const LISTENERS = {
  true: (event: Event) => deliver(event, true),
  false: (event: Event) => deliver(event, false),
}

let lastPointer = 'mouse'
for (const type of ['pointerover', 'pointermove', 'pointerdown'] as const) {
  globalThis.addEventListener?.(type, event => (lastPointer = (event as PointerEvent).pointerType), true)
}

/** Not all browsers tell which device has caused an event. */
interface SourcedEvent extends MouseEvent {
  sourceCapabilities?: { firesTouchEvents: boolean } | null
}

/** Whether a mouse event only follows from a touch. Events from scripts and keys do not come from a pointer. */
function isEcho(event: Event): boolean {
  if (!event.isTrusted || !(event instanceof MouseEvent) || event instanceof WheelEvent) return false
  if (event.type === 'click' && event.detail === 0) return false
  return (event as SourcedEvent).sourceCapabilities?.firesTouchEvents ?? lastPointer === 'touch'
}

function deliver(event: Event, capture: boolean): void {
  const owner = ownerOf(event.currentTarget)!
  // Objects with touch listeners have already handled the touch. For all others, a tap is a click.
  if (isEcho(event) && owner._listened?.some(({ type }) => type.startsWith('touch'))) return
  if (event.type === 'touchstart') followTouch(event)
  const obj = owner.getObj()
  obj.FireListener(KroSvgEventFactory.newEvent(event, obj.getContext()), capture)
}
