import $ from 'jquery'
import { level } from '#el'
import { logMessage, trace } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'
import { removeZovDomNode } from './element-removal.ts'
import { noteFocus } from './focus-keeping.ts'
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

/** Makes the root element of a node; nothing when it is not to be seen, or when its handler fails. */
export function renderElements(node: ZovNode): HTMLElement[] {
  const handler = node.getTypeHandler()
  if (node.getState() === ZovNodeStates.UNRENDERED) return []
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

/** Makes the element anew and puts it in the place of the one on screen, which stays when that fails. */
export function renderInPlace(node: ZovNode): void {
  const shown = document.getElementById(node.getId())
  if (!shown) return
  trace('tavo.qv.api.zov.ZovNode.__rerenderNode', 'Re-rendering node ', node.getId())
  renderTogether(() => {
    const elements = renderElements(node)
    if (elements.length === 0) return
    const giveFocusBack = noteFocus(shown)
    const { parentNode, nextSibling } = shown
    // First, so that handlers can measure what the user sees, and the browser lays out only one of them.
    removeZovDomNode(shown)
    for (const element of elements) parentNode!.insertBefore(element, nextSibling)
    giveFocusBack()
  })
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
  const styleClass = textForStyle(node, 'styleClass')
  if (styleClass) classes += ` ${styleClass}`
  if (isValueTrue(node.getAttribute('readOnly'))) classes += ' zov-readOnly'
  if (isValueTrue(node.getAttribute('disabled'))) classes += ' zov-disabled'
  if (handler.destroy) classes += ' zov-has-destroy'
  if (handler.preDestroy) classes += ' zov-has-predestroy'
  for (const element of elements) {
    // Thousands of elements: the library takes longer to set a value by its name.
    ;($.data(element) as { zovNode?: ZovNode }).zovNode = node
    const own = element.getAttribute('class')
    element.setAttribute('class', own ? `${own} ${classes}` : classes)
  }

  first.id = node.getId()
  const style = textForStyle(node, 'inlineStyle')
  if (!style) return
  const own = first.getAttribute('style')
  first.setAttribute('style', own ? `${own};${style}` : style)
}

/** In a preview an expression stands for a value that nobody knows. */
function textForStyle(node: ZovNode, name: string): string {
  const text = String(node.getAttribute(name) ?? '')
  return modes.dtmode ? text.replace(/#\{[^}]*\}/g, ' ') : text
}
