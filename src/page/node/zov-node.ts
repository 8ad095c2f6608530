import $ from 'jquery'
import type { Promised } from '#base'
import { textOfTerm } from '#el'
import type { Reading, ZovTag } from '../document/zov-tag.ts'
import { ZovAttributeChange } from './attribute-change.ts'
import { AttributeValues, isLoaded } from './attribute-values.ts'
import { ChildNodes, forEachChild } from './child-nodes.ts'
import type { Converter } from './converters.ts'
import { addDependent, removeDependent } from './dependents.ts'
import { type ZovNodeChange, ZovNodeChangeResult, type ZovNodeState, ZovNodeStates } from './node-states.ts'
import { findShownNode, renderElements, renderInPlace, renderTogether } from './rendering.ts'
import type { TypeHandler } from './type-handler.ts'
import { type VisitCallback, VisitContext, VisitResult } from './visiting.ts'

/** Decides over one child tag of a row; the facet is null for a child outside the facets. */
export type StampFilter = (node: ZovNode, key: unknown, child: ZovTag, facet: string | null) => boolean

const { INITIAL, WAITING_ON_EL_EVALUATION, ABLE_TO_RENDER, PARTIALLY_RENDERED, RENDERED, UNRENDERED } =
  ZovNodeStates

/** Stands before the names of the converter tag's attributes, so that they can be told from the node's own. */
const CONVERTER = 'converter_'

const NOTHING: readonly never[] = []
const NO_NAMES: ReadonlySet<string> = new Set()

/** A tag on screen: one for each row where the tag stands in an iterating component. */
export class ZovNode {
  readonly #parent: ZovNode | null
  readonly #tag: ZovTag
  #stampKey: unknown
  #id: string | undefined
  #state: ZovNodeState = INITIAL

  readonly #attributes: AttributeValues
  /** What of the model the attributes read. */
  #terms: readonly Reading[] = NOTHING

  readonly #children = new ChildNodes()
  #childrenCreated = false
  #unbuilt: ZovNode[] | undefined
  #stale: ZovNode[] | undefined

  constructor(parent: ZovNode | null, tag: ZovTag, stampKey: unknown = null) {
    this.#parent = parent
    this.#tag = tag
    this.#attributes = new AttributeValues(tag)
    this.#stampKey = stampKey
  }

  /** Unique on the page, and the id of the root element. */
  getId(): string {
    return (this.#id ??= this.#createId())
  }

  #createId(): string {
    const own = this.#tag.idPart
    if (!this.#parent) return own
    const parentId = this.#parent.getId()
    if (this.#stampKey === null) return parentId.slice(0, parentId.lastIndexOf(':') + 1) + own
    return `${parentId}:${this.#parent.#children.idPartOf(this.#stampKey)}:${own}`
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

  /** Whether all that the element needs is there. */
  isRendered(): boolean {
    const state = this.#state
    return state === ABLE_TO_RENDER || state === RENDERED || state === PARTIALLY_RENDERED
  }

  // Attributes

  /** The value on screen: absent while it is not loaded, null for the model's null. */
  getAttribute(name: string): any {
    return this.#attributes.get(name)
  }

  /** Sets a value on the node alone. Handlers keep state of their own under names of their choosing. */
  setAttributeResolvedValue(name: string, value: unknown): void {
    this.#attributes.set(name, value)
  }

  /** Sets a value on the node and writes it to the model. The node takes it back when the model refuses it. */
  setAttribute(name: string, value: unknown): Promised {
    return this.#attributes.write(name, value)
  }

  /** Whether a validator has refused the value on screen. */
  isRefused(name: string): boolean {
    return this.#attributes.isRefused(name)
  }

  /** Whether the page document says the attribute, as a text or an expression. */
  isAttributeDefined(name: string): boolean {
    return this.#tag.getAttribute(name) !== undefined
  }

  /** The attributes that have a value on the node. */
  getDefinedAttributeNames(): string[] {
    return this.#attributes.getNames()
  }

  /**
   * Keeps the attribute's expression in a form that names the row itself, for writes from later gestures. Call it
   * from `createChildrenNodes`, while the row's variables are in place.
   */
  storeModifyableEl(name: string): string | null {
    return this.#attributes.storeExpression(name)
  }

  /** The expression that the attribute's changes are written to, where it has been kept. */
  getModifyableEl(name: string): string | undefined {
    return this.#attributes.getKeptExpression(name)
  }

  getConverter(): Converter | null {
    return this.#attributes.getConverter()
  }

  setConverter(converter: Converter | null): void {
    this.#attributes.setConverter(converter)
  }

  // Children

  addChild(child: ZovNode, facetName: string | null = null): void {
    this.#children.add(child, facetName)
    this.#unbuilt ??= []
    this.#unbuilt.push(child)
  }

  /** Takes a child out of the tree; its element stays. False when it is no child. */
  removeChild(child: ZovNode): boolean {
    const removed = this.#children.replace(child)
    if (removed) removed.#forgetModel()
    return removed !== undefined
  }

  /** Puts a new node in the place of a child. */
  replaceChild(oldChild: ZovNode, newChild: ZovNode): boolean {
    const replaced = this.#children.replace(oldChild, newChild)
    if (replaced) replaced.#forgetModel()
    return replaced !== undefined
  }

  /** The node's own list: copy it before removing children on the way through. */
  getChildren(facetName: string | null = null, stampKey: unknown = null): ZovNode[] {
    return this.#children.list(facetName, stampKey)
  }

  getFacets(stampKey: unknown = null): Map<string, ZovNode[]> {
    return this.#children.facets(stampKey)
  }

  /** The children that have come since the node was built last. Whoever takes them builds them. */
  takeUnbuiltChildren(): ZovNode[] {
    const unbuilt = this.#unbuilt ?? []
    this.#unbuilt = undefined
    return unbuilt
  }

  /**
   * Makes the child nodes of one row: those of the named facets, and with a null among the names those outside the
   * facets; without names all of them.
   */
  createStampedChildren(
    stampKey: unknown,
    facetNames: readonly (string | null)[] | null = null,
    filter: StampFilter | null = null,
  ): void {
    const create = (tags: readonly ZovTag[], facetName: string | null) => {
      if (facetNames && !facetNames.includes(facetName)) return
      for (const tag of tags) {
        if (filter && tag.isUITag() && !filter(this, stampKey, tag, facetName)) continue
        const child = tag.buildZovNode(this, stampKey)
        if (child) this.addChild(child, facetName)
      }
    }
    for (const facet of this.#tag.getChildrenFacetTags()) {
      create(facet.getChildren(), facet.getAttribute('name') ?? '')
    }
    create(this.#tag.getChildrenUITags(), null)
  }

  /**
   * Brings the children of rows in step with a changed collection: a row that is named has its new key from now on, or
   * goes when that is null. `createOthers` makes the children of new rows.
   */
  rekeyStampedChildren(keys: ReadonlyMap<string, unknown>, createOthers: () => void): void {
    const rows = Array.from(keys, ([before, key]) => ({ row: this.#children.takeRow(before)!, key }))
    for (const { row, key } of rows) {
      if (key !== null) this.#children.putRow(key, row)
      forEachChild(row, child => {
        if (key === null) child.#forgetModel()
        else {
          child.#stampKey = key
          child.#collectMoved((this.#stale ??= []))
        }
      })
    }
    createOthers()
    // The elements of what has gone may still be on the page.
    for (const { row, key } of rows) if (key === null) this.#children.releaseIds(row)
  }

  // Visits

  /** True when the visit is complete. */
  visit(context: VisitContext, callback: VisitCallback): boolean {
    const handler = this.getTypeHandler()
    if (handler?.visit) return handler.visit(this, context, callback)
    const answer = context.visits(this) ? callback(context, this) : VisitResult.ACCEPT
    if (answer === VisitResult.ACCEPT) return this.visitChildren(context, callback)
    return answer !== VisitResult.REJECT
  }

  visitChildren(context: VisitContext, callback: VisitCallback): boolean {
    const handler = this.getTypeHandler()
    if (handler?.visitChildren) return handler.visitChildren(this, context, callback)
    return this.visitStampedChildren(null, null, null, context, callback)
  }

  /** Visits the children of one row; the names work as in {@link createStampedChildren}. */
  visitStampedChildren(
    stampKey: unknown,
    facetNames: readonly (string | null)[] | null | undefined,
    filter: ((node: ZovNode, key: unknown, child: ZovNode) => boolean) | null | undefined,
    context: VisitContext,
    callback: VisitCallback,
  ): boolean {
    const visit = (child: ZovNode) =>
      context.walks(child) && filter?.(this, stampKey, child) !== false && child.visit(context, callback)
    if (facetNames) return facetNames.some(name => this.getChildren(name, stampKey).some(visit))
    for (const siblings of this.getFacets(stampKey).values()) if (siblings.some(visit)) return true
    return this.getChildren(null, stampKey).some(visit)
  }

  /** The children that have elements, each flattenable one replaced by its own such children. */
  getRenderedChildren(facetName: string | null = null, stampKey: unknown = null): ZovNode[] {
    return this.getChildren(facetName, stampKey).flatMap(child => {
      if (!child.isRendered()) return []
      return child.isFlattenable() ? child.#getRenderedContent() : child
    })
  }

  #getRenderedContent(): ZovNode[] {
    const rendered: ZovNode[] = []
    this.visitChildren(new VisitContext(), (_context, node) => {
      if (!node.isRendered()) return VisitResult.REJECT
      if (node.isFlattenable()) return VisitResult.ACCEPT
      rendered.push(node)
      return VisitResult.REJECT
    })
    return rendered
  }

  isFlattenable(): boolean {
    return this.getTypeHandler()?.isFlattenable?.(this) ?? false
  }

  // Building

  /** Evaluates the attributes from the cache and makes the child nodes. Whoever calls it initialises these next. */
  init(): void {
    const { evaluated, popupBehaviors } = this.#tag
    const attributes = this.#attributes
    this.#follow()
    const rendered = attributes.readRendered()
    if (evaluated.has('rendered')) attributes.set('rendered', rendered)
    if (!rendered) {
      this.#state = rendered === undefined ? INITIAL : UNRENDERED
      return
    }
    attributes.makeConverter()
    for (const behavior of popupBehaviors) isLoaded(behavior)
    for (const name of evaluated.keys()) attributes.read(name)

    if (attributes.lacksRows()) this.#state = INITIAL
    else {
      this.#state = attributes.isComplete() ? ABLE_TO_RENDER : WAITING_ON_EL_EVALUATION
      this.#createChildren()
    }
    this.#unbuilt = undefined
  }

  #createChildren(): void {
    if (this.#childrenCreated) return
    this.#childrenCreated = true
    const created = this.getTypeHandler()?.createChildrenNodes?.(this)
    if (this.#state === INITIAL) this.#childrenCreated = false
    else if (!created) this.createStampedChildren(null)
  }

  /** Has the node hear of changes of all that its attributes read. A row's node hears of its own row. */
  #follow(): void {
    this.#unfollow()
    const terms = this.#tag.findTerms()
    for (const term of this.#tag.converterTag?.findTerms() ?? []) {
      terms.push({ ...term, attribute: CONVERTER + term.attribute })
    }
    for (const term of terms) addDependent(term, this)
    // A copy has no room to grow: what is kept of thousands of rows should be small.
    if (terms.length > 0) this.#terms = [...terms]
  }

  #unfollow(): void {
    for (const term of this.#terms) removeDependent(term, this)
    this.#terms = NOTHING
  }

  /** The names of the attributes that read a term of the model. */
  getAttributesReading(term: string): string[] {
    return this.#terms.flatMap(read => (textOfTerm(read) === term ? read.attribute : []))
  }

  #forgetModel(): void {
    this.#unfollow()
    this.#children.forEach(child => {
      child.#forgetModel()
    })
  }

  // Updating

  /** Reads all attributes again, and answers those that have another value now. */
  rereadAttributes(): ZovAttributeChange {
    if (this.#terms === NOTHING) {
      this.#follow()
      this.#attributes.renameExpressions()
    }
    return this.updateAttributes(NO_NAMES, new Set(this.#terms.map(({ attribute }) => attribute)))
  }

  /**
   * Reads attributes again that have changed, and others that may have. The names of the converter tag's attributes
   * begin with "converter_".
   */
  updateAttributes(changed = NO_NAMES, doubtful = NO_NAMES): ZovAttributeChange {
    const names = new Set([...changed, ...doubtful])
    const changes = new ZovAttributeChange()
    if (names.has('rendered') && this.#updateRendered(changes)) return changes
    if (this.#state === UNRENDERED) return changes

    const before = new Map<string, unknown>()
    let ofConverter = false
    for (const name of names) {
      if (name.startsWith(CONVERTER)) ofConverter = true
      else if (name !== 'rendered') before.set(name, this.getAttribute(name))
    }
    if (ofConverter) {
      before.set('value', this.getAttribute('value'))
      this.#attributes.makeConverter()
    }
    for (const [name, value] of before) {
      // What is not loaded changes when it arrives.
      const isRead = this.#attributes.read(name)
      if (isRead && (changed.has(name) || this.getAttribute(name) !== value)) {
        changes.__addChangedAttribute(name, value)
      }
    }
    if (this.isRendered() || this.#attributes.isComplete()) this.#state = ABLE_TO_RENDER
    return changes
  }

  /** True when `rendered` has changed: no other attribute matters then. */
  #updateRendered(changes: ZovAttributeChange): boolean {
    const before = this.getAttribute('rendered')
    const rendered = this.#attributes.readRendered()
    if (rendered === undefined || rendered === before) return false
    changes.__addChangedAttribute('rendered', before)
    this.#attributes.set('rendered', rendered)
    this.#state = rendered ? INITIAL : UNRENDERED
    if (!rendered) {
      this.#dropChildren()
      this.#attributes.forgetExpressions()
    }
    return true
  }

  #dropChildren(): void {
    this.#children.forEach(child => {
      child.#forgetModel()
    })
    this.#children.clear()
    this.#childrenCreated = false
  }

  /** Has the nodes of a changed row read their attributes again, except those that read unchanged members of it alone. */
  rereadStampedChildren(stampKey: unknown, path: string | undefined, unchanged: readonly string[]): void {
    const children = [this.getChildren(null, stampKey), ...this.getFacets(stampKey).values()].flat()
    this.#stale ??= []
    for (const child of children) child.#collectReaders(path, unchanged, this.#stale)
  }

  #collectReaders(path: string | undefined, unchanged: readonly string[], readers: ZovNode[]): void {
    if (this.#terms.some(({ row, name }) => row !== path || !unchanged.includes(name))) readers.push(this)
    this.#children.forEach(child => {
      child.#collectReaders(path, unchanged, readers)
    })
  }

  /** What a node reads and writes has another name when its row stands in another place. */
  #collectMoved(readers: ZovNode[]): void {
    if (this.#terms.length > 0) readers.push(this)
    this.#unfollow()
    this.#children.forEach(child => {
      child.#collectMoved(readers)
    })
  }

  /** The nodes that have to read their attributes again. Whoever takes them updates them. */
  takeStaleNodes(): ZovNode[] {
    const stale = this.#stale ?? []
    this.#stale = undefined
    return stale
  }

  updateChildren(changes: ZovAttributeChange): ZovNodeChange {
    if (this.#childrenCreated) {
      return this.getTypeHandler()?.updateChildren?.(this, changes) ?? ZovNodeChangeResult.REFRESH
    }
    if (this.#state === WAITING_ON_EL_EVALUATION || this.#state === ABLE_TO_RENDER) this.#createChildren()
    return ZovNodeChangeResult.RERENDER
  }

  /** Has the handler bring the element in step; false when it must be made anew. */
  refresh(changes: ZovAttributeChange): boolean {
    const handler = this.getTypeHandler()
    return handler?.refresh ? handler.refresh(this, changes) !== false : false
  }

  // Rendering

  /** Makes the root element; nothing when the node is not to be seen. */
  renderNode(): JQuery | undefined {
    const elements = this.renderElements()
    return elements.length > 0 ? $(elements) : undefined
  }

  /** The same without the library's wrapping, for components with thousands of children. */
  renderElements(): HTMLElement[] {
    return renderTogether(() => renderElements(this))
  }

  /** Makes the root elements of the children, to be put where the handler wants them. */
  renderSubNodes(facetName?: string | null, stampKey?: unknown): JQuery {
    return $(this.renderChildren(facetName, stampKey))
  }

  /** The same without the library's wrapping. */
  renderChildren(facetName?: string | null, stampKey?: unknown): HTMLElement[] {
    return renderTogether(() => this.getRenderedChildren(facetName, stampKey).flatMap(renderElements))
  }

  /** Renders the node again in the place of its element, or what it is part of when it has none. */
  __rerenderNode(): void {
    const shown = findShownNode(this)
    if (shown) renderInPlace(shown)
  }
}
