import $ from 'jquery'
import { level } from '#el'
import { logMessage, trace } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'
import { noteFocus } from '../utilities/focus-keeping.ts'
import { moveElement } from '../utilities/moving.ts'
import { elementOf, nodeOf } from './elements.ts'
import { processDestroy, processPreDestroy, processRestyle } from './handler-calls.ts'
import { readInlineStyle } from './inline-style.ts'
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
 * Runs work that renders nodes. When the outermost such work is done, and all elements are where they belong, the
 * handlers' `init` run, then their `postDisplay`. A handler that adds elements to the page later does it in here.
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
 * While an element is made anew: the elements of nodes inside it, which stay, by what stands in their new places until
 * they are moved there.
 */
let kept: { within: Element; places: Map<HTMLElement, HTMLElement> } | undefined

/** Makes the root element of a node; nothing when it is not to be seen, or when its handler fails. */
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

/** Whether the node is that of a whole page which is not to be seen, as far as is known. */
function isBlankPage(node: ZovNode): boolean {
  const state = node.getState()
  return !node.getParent() && (state === ZovNodeStates.UNRENDERED || state === ZovNodeStates.INITIAL)
}

/** Holds the place of a page that may come later. */
function createPlace(node: ZovNode): HTMLElement {
  const place = document.createElement('div')
  place.id = node.getId()
  return place
}

/** Makes the element anew and puts it in the place of the one on screen, which stays when that fails. */
export function renderInPlace(node: ZovNode): void {
  const shown = document.getElementById(node.getId())
  if (!shown) return
  trace('tavo.qv.api.zov.ZovNode.__rerenderNode', 'Re-rendering node ', node.getId())
  replaceElement(shown, () => createElements(node))
}

/**
 * Puts what is made anew in the place of an element. The nodes inside keep their elements, with all that the user is
 * doing there.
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
    // First, so that handlers can measure what the user sees, and the browser lays out only one of them.
    processPreDestroy($(shown))
    shown.after(...elements)
    for (const [place, element] of places) if (place.isConnected) takePlace(element, place)
    if (!hasSameLook(shown, elements[0]!)) processRestyle($([...places.values()]))
    processDestroy($(shown))
    $(shown).remove()
    giveFocusBack()
  })
}

function hasSameLook(one: HTMLElement, other: HTMLElement): boolean {
  return one.className === other.className && one.style.cssText === other.style.cssText
}

/** Moves an element to where something stands in for it, and does with it what has been done with that. */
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

/** The node itself when it has an element on the page, else the nearest one around it that has. */
export function findShownNode(node: ZovNode | null): ZovNode | null {
  let shown = node
  while (shown && !document.getElementById(shown.getId())) shown = shown.getParent()
  return shown
}

/** Gives a root element what others know it by: its id, its node, and the classes of the style sheet's contract. */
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
  for (const element of elements) {
    // Thousands of elements: the library takes longer to set a value by its name.
    ;($.data(element) as { zovNode?: ZovNode }).zovNode = node
    const own = element.getAttribute('class')
    element.setAttribute('class', own ? `${own} ${classes}` : classes)
  }

  first.id = node.getId()
  const style = textForPreview(readInlineStyle(node))
  // Not the attribute: a content security policy may forbid that.
  if (style) first.style.cssText += `;${style}`
}

/** In a preview an expression stands for a value that nobody knows. */
function textForPreview(text: string): string {
  return modes.dtmode ? text.replace(/#\{[^}]*\}/g, ' ') : text
}
