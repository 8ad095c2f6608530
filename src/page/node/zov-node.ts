import type { Promised } from '#base'
import type { ZovTag } from '../document/zov-tag.ts'
import type { ZovAttributeChange } from './attribute-change.ts'
import type { Converter } from './converters.ts'
import { type ZovNodeChange, type ZovNodeState, ZovNodeStates } from './node-states.ts'
import type { TypeHandler } from './type-handler.ts'
import type { VisitCallback, VisitContext } from './visiting.ts'

/** Decides over one child tag of a stamp; the facet is null for a child outside the facets. */
export type StampFilter = (node: ZovNode, key: unknown, child: ZovTag, facet: string | null) => boolean

/** A tag on screen: one for each row where the tag stands in an iterating component. */
export class ZovNode {
  readonly #parent: ZovNode | null
  readonly #tag: ZovTag
  readonly #stampKey: unknown
  #state: ZovNodeState = ZovNodeStates.INITIAL

  constructor(parent: ZovNode | null, tag: ZovTag, stampKey: unknown = null) {
    this.#parent = parent
    this.#tag = tag
    this.#stampKey = stampKey
  }

  /** Unique on the page, and the id of the root element. */
  getId(): string {
    throw new Error('not built yet')
  }

  getTag(): ZovTag {
    return this.#tag
  }

  getTypeHandler(): TypeHandler<any> | null {
    return this.#tag.getTypeHandler()
  }

  getParent(): ZovNode | null {
    return this.#parent
  }

  /** The key of the row that the node belongs to; null outside rows. */
  getStampKey(): any {
    return this.#stampKey
  }

  getState(): ZovNodeState {
    return this.#state
  }

  setState(state: ZovNodeState): void {
    this.#state = state
  }

  getConverter(): Converter | null {
    throw new Error('not built yet')
  }

  setConverter(_converter: Converter | null): void {
    throw new Error('not built yet')
  }

  /** The value on screen: absent while it is not loaded, null for the model's null. */
  getAttribute(_name: string): any {
    throw new Error('not built yet')
  }

  /** Sets a value on the node alone. Handlers keep state of their own under names of their choosing. */
  setAttributeResolvedValue(_name: string, _value: unknown): void {
    throw new Error('not built yet')
  }

  /** Sets a value on the node and writes it to the model. */
  setAttribute(_name: string, _value: unknown): Promised {
    throw new Error('not built yet')
  }

  /** Whether the page document says the attribute, as a text or an expression. */
  isAttributeDefined(name: string): boolean {
    return this.#tag.getAttribute(name) !== undefined
  }

  getDefinedAttributeNames(): string[] {
    throw new Error('not built yet')
  }

  /**
   * Keeps the attribute's expression in a form that names the row itself, for writes from later gestures. Call it
   * from `createChildrenNodes`, while the row's variables are in place.
   */
  storeModifyableEl(_name: string): string | null {
    throw new Error('not built yet')
  }

  addChild(_child: ZovNode, _facetName?: string | null): void {
    throw new Error('not built yet')
  }

  /** Takes a child out of the tree; its element stays. False when it is no child. */
  removeChild(_child: ZovNode): boolean {
    throw new Error('not built yet')
  }

  replaceChild(_oldChild: ZovNode, _newChild: ZovNode): boolean {
    throw new Error('not built yet')
  }

  /** The node's own list: copy it before removing children on the way through. */
  getChildren(_facetName?: string | null, _stampKey?: unknown): ZovNode[] {
    throw new Error('not built yet')
  }

  getFacets(_stampKey?: unknown): Map<string, ZovNode[]> {
    throw new Error('not built yet')
  }

  /**
   * Makes the child nodes of one row: those of the named facets, and with a null among the names those outside the
   * facets; without names all of them.
   */
  createStampedChildren(
    _stampKey: unknown,
    _facetNames?: readonly (string | null)[] | null,
    _filter?: StampFilter | null,
  ): void {
    throw new Error('not built yet')
  }

  /** True when the visit is complete. */
  visit(_context: VisitContext, _callback: VisitCallback): boolean {
    throw new Error('not built yet')
  }

  visitChildren(_context: VisitContext, _callback: VisitCallback): boolean {
    throw new Error('not built yet')
  }

  /** Visits the children of one row; the names work as in {@link createStampedChildren}. */
  visitStampedChildren(
    _stampKey: unknown,
    _facetNames: readonly (string | null)[] | null | undefined,
    _filter: ((node: ZovNode, key: unknown, child: ZovNode) => boolean) | null | undefined,
    _context: VisitContext,
    _callback: VisitCallback,
  ): boolean {
    throw new Error('not built yet')
  }

  /** The children that have elements, each flattenable one replaced by its own such children. */
  getRenderedChildren(_facetName?: string | null, _stampKey?: unknown): ZovNode[] {
    throw new Error('not built yet')
  }

  isFlattenable(): boolean {
    return this.getTypeHandler()?.isFlattenable?.(this) ?? false
  }

  /** Whether all that the element needs is there. */
  isRendered(): boolean {
    const { ABLE_TO_RENDER, PARTIALLY_RENDERED, RENDERED } = ZovNodeStates
    return ([ABLE_TO_RENDER, PARTIALLY_RENDERED, RENDERED] as ZovNodeState[]).includes(this.#state)
  }

  /** Evaluates the attributes from the cache and makes the child nodes. */
  init(): void {
    throw new Error('not built yet')
  }

  /** Makes the root element; nothing when the node is not to be seen. */
  renderNode(): JQuery | undefined {
    throw new Error('not built yet')
  }

  /** Makes the root elements of the children, to be put where the handler wants them. */
  renderSubNodes(_facetName?: string | null, _stampKey?: unknown): JQuery {
    throw new Error('not built yet')
  }

  refresh(_changes: ZovAttributeChange): boolean {
    throw new Error('not built yet')
  }

  updateAttributes(_names: Record<string, true>): ZovAttributeChange {
    throw new Error('not built yet')
  }

  updateChildren(_changes: ZovAttributeChange): ZovNodeChange {
    throw new Error('not built yet')
  }

  /** Renders the node again in the place of its element. */
  __rerenderNode(): void {
    throw new Error('not built yet')
  }
}
