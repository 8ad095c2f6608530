import $ from 'jquery'
import { level } from '#el'
import { logMessage, trace } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'
import { removeZovDomNode } from './element-removal.ts'
import { noteFocus } from './focus-keeping.ts'
import { ZovNodeStates } from './node-states.ts'
import type { RootElement, TypeHandler } from './type-handler.ts'
import { isValueTrue } from './value-tests.ts'
import type { ZovNode } from './zov-node.ts'

/** What has been rendered and still gets its `init` and `postDisplay`; absent while nobody renders. */
let rendered: { root: RootElement; node: ZovNode }[] | undefined

/**
 * Runs work that renders nodes. When the outermost such work is done, and all elements are where they belong, the
 * handlers' `init` run, then their `postDisplay`. A handler that adds elements to the page later does it in here.
 */
export function renderTogether<Result>(work: () => Result): Result {
  if (rendered) return work()
  rendered = []
  try {
    const result = work()
    for (const { root, node } of rendered) callHandler(node, 'init', root)
    for (const { root, node } of rendered) callHandler(node, 'postDisplay', root)
    return result
  } finally {
    rendered = undefined
  }
}

/** One handler that fails keeps no other from its call. */
function callHandler(node: ZovNode, operation: 'init' | 'postDisplay', root: RootElement): void {
  const handler = node.getTypeHandler()
  if (!handler?.[operation]) return
  trace(operation, 'Invoking the ', operation, ' method on the type handler for node ', node.getId())
  try {
    handler[operation](root, node)
  } catch (error) {
    logFailure(node, error)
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
    rendered?.push({ root, node })
    node.setState(ZovNodeStates.RENDERED)
    return elements
  } catch (error) {
    logFailure(node, error)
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
    shown.before(...elements)
    removeZovDomNode(shown)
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
  const names = [
    'zov-node',
    node.getTag().getPrefixedName().replace(':', '-'),
    textForStyle(node, 'styleClass'),
    isValueTrue(node.getAttribute('readOnly')) && 'zov-readOnly',
    isValueTrue(node.getAttribute('disabled')) && 'zov-disabled',
    handler.destroy && 'zov-has-destroy',
    handler.preDestroy && 'zov-has-predestroy',
  ]
  const classes = names.filter(Boolean).join(' ')
  for (const element of elements) {
    $.data(element, 'zovNode', node)
    const own = element.getAttribute('class')
    element.setAttribute('class', own ? `${own} ${classes}` : classes)
  }

  first.id = node.getId()
  const style = textForStyle(node, 'inlineStyle')
  const own = first.getAttribute('style')
  if (style) first.setAttribute('style', own ? `${own};${style}` : style)
}

/** In a preview an expression stands for a value that nobody knows. */
function textForStyle(node: ZovNode, name: string): string {
  const text = String(node.getAttribute(name) ?? '')
  return modes.dtmode ? text.replace(/#\{[^}]*\}/g, ' ') : text
}

function logFailure(node: ZovNode, error: unknown): void {
  logMessage(level.SEVERE, 'renderNode', 'MSG_CREATE_FAILED', node.getTag().getPrefixedName(), error)
}
