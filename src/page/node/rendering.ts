import $ from 'jquery'
import { level } from '#el'
import { logMessage, trace } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'
import { noteFocus } from '../utilities/focus-keeping.ts'
import { moveElement } from '../utilities/moving.ts'
import { noteScrolling } from '../utilities/scroll-positions.ts'
import { elementOf, nodeOf } from './elements.ts'
import { processDestroy, processPreDestroy, processRestyle } from './handler-calls.ts'
import {
  processAndCleanInitQueue,
  processAndCleanPostDisplayQueue,
  queueForInit,
  queueForPostDisplay,
  queues,
} from './lifecycle-queues.ts'
import { ZovNodeStates } from './node-states.ts'
import type { TypeHandler } from './type-handler.ts'
import { isValueTrue } from './value-tests.ts'
import type { ZovNode } from './zov-node.ts'

/**
 * Runs work that renders nodes. After the outermost call, when all elements are in their places, the handlers' `init`
 * run, followed by their `postDisplay`. A handler that adds elements to the page later must use this function, too.
 */
export function renderTogether<Result>(work: () => Result): Result {
  if (!queues.mustProcessQueues) return work()
  queues.mustProcessQueues = false
  try {
    return work()
  } finally {
    processAndCleanInitQueue()
    processAndCleanPostDisplayQueue()
    queues.mustProcessQueues = true
  }
}

/**
 * Set while an element is re-rendered. Nodes inside it keep their elements: `places` maps the placeholder at an
 * element's new position to the element, which is moved there afterwards.
 */
let kept: { within: Element; places: Map<HTMLElement, HTMLElement> } | undefined

/** Creates the root element of a node. Returns nothing when the node is not rendered or its handler fails. */
export function renderElements(node: ZovNode): HTMLElement[] {
  if (node.getState() === ZovNodeStates.UNRENDERED && node.getParent()) return []
  const element = kept && elementOf(node)
  const isKept = element && kept!.within.contains(element) && nodeOf(element) === node
  if (!isKept) return createElements(node)
  const place = element.cloneNode() as HTMLElement
  kept!.places.set(place, element)
  return [place]
}

function createElements(node: ZovNode): HTMLElement[] {
  if (isBlankPage(node)) return [createPlace(node)]
  const handler = node.getTypeHandler()
  if (!handler?.create) {
    logMessage(level.WARNING, 'renderNode', 'MSG_NO_RENDERER', node.getTag().getPrefixedName())
    return []
  }
  trace('tavo.qv.api.zov.ZovNode.renderNode', 'Rendering node ', node.getId())
  try {
    const root = handler.create(node, node.getId())
    const elements = root instanceof Element ? [root as HTMLElement] : $(root).get()
    mark(node, handler, elements)
    if (handler.init) queueForInit(root)
    if (handler.postDisplay) queueForPostDisplay(root)
    node.setState(ZovNodeStates.RENDERED)
    return elements
  } catch (error) {
    logMessage(level.SEVERE, 'renderNode', 'MSG_CREATE_FAILED', node.getTag().getPrefixedName(), error)
    return []
  }
}

/** Whether the node is the root of a page that is not shown, or not known to be shown yet. */
function isBlankPage(node: ZovNode): boolean {
  const state = node.getState()
  return !node.getParent() && (state === ZovNodeStates.UNRENDERED || state === ZovNodeStates.INITIAL)
}

/** Creates a placeholder for a page that may be shown later. */
function createPlace(node: ZovNode): HTMLElement {
  const place = document.createElement('div')
  place.id = node.getId()
  return place
}

/** Re-renders the element of a node. The one on screen stays when that fails. */
export function renderInPlace(node: ZovNode): void {
  const shown = document.getElementById(node.getId())
  if (!shown) return
  trace('tavo.qv.api.zov.ZovNode.__rerenderNode', 'Re-rendering node ', node.getId())
  replaceElement(shown, () => createElements(node))
}

/**
 * Replaces an element with newly created ones. The nodes inside keep their elements, so the user can continue there.
 */
export function replaceElement(shown: HTMLElement, create: () => HTMLElement[]): void {
  renderTogether(() => {
    const outer = kept
    const places = new Map<HTMLElement, HTMLElement>()
    kept = { within: shown, places }
    const elements = create()
    kept = outer
    if (elements.length === 0) return
    const giveFocusBack = noteFocus(shown)
    const scrollAgain = noteScrolling(shown, places.size > 0)
    // Called first, so that handlers can measure what the user sees and the browser lays out only one of the elements.
    processPreDestroy($(shown))
    shown.after(...elements)
    for (const [place, element] of places) if (place.isConnected) takePlace(element, place)
    if (!hasSameLook(shown, elements[0]!)) processRestyle($([...places.values()]))
    processDestroy($(shown))
    $(shown).remove()
    giveFocusBack()
    scrollAgain(elements[0]!)
  })
}

function hasSameLook(one: HTMLElement, other: HTMLElement): boolean {
  return one.className === other.className && one.style.cssText === other.style.cssText
}

/** Moves an element to the position of its placeholder, and copies the placeholder's attributes to it. */
function takePlace(element: HTMLElement, place: HTMLElement): void {
  for (const { name } of [...element.attributes]) if (!place.hasAttribute(name)) element.removeAttribute(name)
  for (const { name, value } of place.attributes) {
    if (element.getAttribute(name) === value) continue
    if (name === 'style') element.style.cssText = value
    else element.setAttribute(name, value)
  }
  moveElement(element, place.parentElement!, place)
  place.remove()
}

/** Returns the node itself if it has an element on the page, otherwise its nearest ancestor that has one. */
export function findShownNode(node: ZovNode | null): ZovNode | null {
  let shown = node
  while (shown && !document.getElementById(shown.getId())) shown = shown.getParent()
  return shown
}

/** Sets the id, the node and the classes that identify a root element to scripts and style sheets. */
function mark(node: ZovNode, handler: TypeHandler<any>, elements: HTMLElement[]): void {
  const [first] = elements
  if (!(first instanceof Element)) throw new Error('It made no element.')
  let classes = node.getTag().className
  const styleClass = textForPreview(String(node.getAttribute('styleClass') ?? ''))
  if (styleClass) classes += ` ${styleClass}`
  if (isValueTrue(node.getAttribute('readOnly'))) classes += ' zov-readOnly'
  if (isValueTrue(node.getAttribute('disabled'))) classes += ' zov-disabled'
  if (handler.destroy) classes += ' zov-has-destroy'
  if (handler.preDestroy) classes += ' zov-has-predestroy'
  if (handler.restyle) classes += ' zov-has-restyle'
  const style = textForPreview(String(node.getAttribute('inlineStyle') ?? ''))
  if (style) {
    // The `style` attribute is not used: a content security policy may forbid it.
    first.style.cssText += `;${style}`
    classes += classifyWidth(first.style.width)
  }
  first.id = node.getId()
  for (const element of elements) {
    // There may be thousands of elements, and `$.data(element, name, value)` is slower.
    ;($.data(element) as { zovNode?: ZovNode }).zovNode = node
    const own = element.getAttribute('class')
    element.setAttribute('class', own ? `${own} ${classes}` : classes)
  }
}

/** Tells style sheets whether an element has all of the width around it, a part of it, or a fixed width. */
function classifyWidth(width: string): string {
  if (width === '100%') return ' zov-width-full'
  if (width.includes('%')) return ' zov-width-part'
  return width && ' zov-width-fixed'
}

/** Replaces expressions with a space in a preview, where their values are unknown. */
function textForPreview(text: string): string {
  return modes.dtmode ? text.replace(/#\{[^}]*\}/g, ' ') : text
}
