import type { ZovAttributeChange } from './attribute-change.ts'
import type { ZovNodeChange } from './node-states.ts'
import type { VisitCallback, VisitContext } from './visiting.ts'
import type { ZovNode } from './zov-node.ts'

/** What `create` answers: the node's root element, or a wrapped collection that begins with it. */
export type RootElement = Element | JQuery

/** Makes the nodes of one tag visible and keeps them in step with the model. Every operation may be left out. */
export interface TypeHandler<Root extends RootElement = HTMLElement> {
  /**
   * Makes the child nodes, with `createStampedChildren` or `addChild`. True when they are made; otherwise the runtime
   * makes them. A handler whose data are missing sets the node to INITIAL and is asked again later.
   */
  createChildrenNodes?(node: ZovNode): boolean | undefined
  /** Makes the root element. The runtime gives it the id, the classes and the node. */
  create?(node: ZovNode, id: string): Root
  /** The element is in the page. */
  init?(element: Root, node: ZovNode): void
  /** All that was rendered together is in the page, and every `init` has run. */
  postDisplay?(element: Root, node: ZovNode): void
  /** Attributes have changed: brings the child nodes in step, and says what becomes of node and element. */
  updateChildren?(node: ZovNode, changes: ZovAttributeChange): ZovNodeChange
  /**
   * Brings the element in step. False has the node rendered again: the nodes inside keep their elements, which stand in
   * the new one then.
   */
  refresh?(node: ZovNode, changes: ZovAttributeChange): boolean | undefined
  /**
   * Whether the node shows itself what is inside, as a chart does with its items, which have no elements, or a carousel,
   * which takes them in one by one. When one of them has come, gone or changed, the node is refreshed, with no changed
   * attributes of its own.
   */
  drawsChildren?: boolean
  /** An element around has got other classes or styles, so that style sheets may say something else of this one. */
  restyle?(element: JQuery, node: ZovNode): void
  /** Visits the children, with the row variables in place that their expressions need. True ends the visit. */
  visitChildren?(node: ZovNode, context: VisitContext, callback: VisitCallback): boolean
  /** Takes over the visit of the node and of all below it. True ends the visit. */
  visit?(node: ZovNode, context: VisitContext, callback: VisitCallback): boolean
  /** Whether the node has no element of its own and its children stand in its place. */
  isFlattenable?(node: ZovNode): boolean
  /** The view is about to be left, or the element to be replaced: the time to save what the user sees. */
  preDestroy?(element: JQuery, node: ZovNode): void
  /** The element goes. */
  destroy?(element: JQuery, node: ZovNode): void
}

const handlers = new Map<string, TypeHandler<any>>()

/** Registers what serves the tags of a prefix, by local name. A bare function is a handler with `create` alone. */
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
