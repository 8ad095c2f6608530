import type { ZovAttributeChange } from './attribute-change.ts'
import type { ZovNodeChange } from './node-states.ts'
import type { VisitCallback, VisitContext } from './visiting.ts'
import type { ZovNode } from './zov-node.ts'

/** What `create` returns: the node's root element, or a jQuery collection that begins with it. */
export type RootElement = Element | JQuery

/** Renders the nodes of one tag and updates them when the model changes. All operations are optional. */
export interface TypeHandler<Root extends RootElement = HTMLElement> {
  /**
   * Creates the child nodes with `createStampedChildren` or `addChild`, and returns true. Otherwise the runtime creates
   * them. A handler whose data are missing sets the node to INITIAL and is called again later.
   */
  createChildrenNodes?(node: ZovNode): boolean | undefined
  /** Creates the root element. The runtime sets its id, its classes and its node. */
  create?(node: ZovNode, id: string): Root
  /** Called when the element is in the page. */
  init?(element: Root, node: ZovNode): void
  /** Called when everything that was rendered together is in the page, and every `init` has run. */
  postDisplay?(element: Root, node: ZovNode): void
  /**
   * Called when attributes have changed. Updates the child nodes and returns what to do with the node and its element.
   */
  updateChildren?(node: ZovNode, changes: ZovAttributeChange): ZovNodeChange
  /** Whether the values that the model now has will remove a child that is still on the page. */
  isLeaving?(node: ZovNode, child: ZovNode): boolean
  /**
   * Updates the element. Returns false to have the node re-rendered: the nodes inside keep their elements, which move
   * to the new element.
   */
  refresh?(node: ZovNode, changes: ZovAttributeChange): boolean | undefined
  /**
   * Whether the node itself displays its descendants. A chart draws its items, which have no elements; a carousel adds
   * its items one by one. When a descendant is added, removed or changed, the node is refreshed without changed
   * attributes of its own.
   */
  drawsChildren?: boolean
  /**
   * Called when the classes or styles of an ancestor have changed, as other style rules may apply to the element now.
   */
  restyle?(element: JQuery, node: ZovNode): void
  /** Visits the children, with the row variables defined that their expressions need. Returns true to end the visit. */
  visitChildren?(node: ZovNode, context: VisitContext, callback: VisitCallback): boolean
  /** Replaces the default visit of the node and all its descendants. Returns true to end the visit. */
  visit?(node: ZovNode, context: VisitContext, callback: VisitCallback): boolean
  /** Whether the node has no element of its own, so that its children take its place. */
  isFlattenable?(node: ZovNode): boolean
  /** Called before the view is left or the element is replaced, so that the handler can save what the user sees. */
  preDestroy?(element: JQuery, node: ZovNode): void
  /** Called just before the element is removed. */
  destroy?(element: JQuery, node: ZovNode): void
}

const handlers = new Map<string, TypeHandler<any>>()

/** Registers the type handlers of a prefix by local tag name. A function alone is a handler that only has `create`. */
export function registerRenderers(
  prefix: string | null | undefined,
  renderers: Record<string, TypeHandler<any> | NonNullable<TypeHandler<any>['create']>>,
): void {
  for (const [name, renderer] of Object.entries(renderers)) {
    const handler = typeof renderer === 'function' ? { create: renderer } : renderer
    handlers.set(prefix ? `${prefix}:${name}` : name, handler)
  }
}

export function findTypeHandler(prefixedName: string): TypeHandler<any> | null {
  return handlers.get(prefixedName) ?? null
}
