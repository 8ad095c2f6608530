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

/** Decides whether a row gets a child for a tag. The facet is null for a child outside the facets. */
export type StampFilter = (node: ZovNode, key: unknown, child: ZovTag, facet: string | null) => boolean

const { INITIAL, WAITING_ON_EL_EVALUATION, ABLE_TO_RENDER, PARTIALLY_RENDERED, RENDERED, UNRENDERED } =
  ZovNodeStates

/** Precedes the names of the converter tag's attributes, to distinguish them from the node's own. */
const CONVERTER = 'converter_'

const NOTHING: readonly never[] = []
const NO_NAMES: ReadonlySet<string> = new Set()

/** A tag on screen. Within an iterating component, a tag has one node for each row. */
export class ZovNode {
  readonly #parent: ZovNode | null
  readonly #tag: ZovTag
  #stampKey: unknown
  #id: string | undefined
  #state: ZovNodeState = INITIAL

  readonly #attributes: AttributeValues
  /** The terms of the model that the attributes read. */
  #terms: readonly Reading[] = NOTHING

  readonly #children = new ChildNodes()
  #childrenCreated = false
  #unbuilt: ZovNode[] | undefined
  #stale: ZovNode[] | undefined

  constructor(parent: ZovNode | null, tag: ZovTag, stampKey: unknown = null) {
    this.#parent = parent
    this.#tag = tag
    this.#attributes = new AttributeValues(this)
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

  /** Whether everything that the element needs is loaded. */
  isRendered(): boolean {
    const state = this.#state
    return state === ABLE_TO_RENDER || state === RENDERED || state === PARTIALLY_RENDERED
  }

  // Attributes

  /** Returns the displayed value: `undefined` while it is not loaded, `null` when the model has null. */
  getAttribute(name: string): any {
    return this.#attributes.get(name)
  }

  /** Sets a value on the node without writing it to the model. Handlers can store their own state under any name. */
  setAttributeResolvedValue(name: string, value: unknown): void {
    this.#attributes.set(name, value)
  }

  /**
   * Sets a value on the node and writes it to the model. If that fails, the node gets its previous value back; a value
   * that a validator refuses stays.
   */
  setAttribute(name: string, value: unknown): Promised {
    return this.#attributes.write(name, value)
  }

  /** Whether a validator has refused the value on screen. */
  isRefused(name: string): boolean {
    return this.#attributes.isRefused(name)
  }

  /** Lets the next update replace a refused value with the model's, even if that is still the same. */
  __forgetRefused(): void {
    this.#attributes.forgetRefused()
  }

  /** Whether the page document specifies the attribute, as a literal or an expression. */
  isAttributeDefined(name: string): boolean {
    return this.#tag.getAttribute(name) !== undefined
  }

  /** Returns the names of the attributes that have a value on the node. */
  getDefinedAttributeNames(): string[] {
    return this.#attributes.getNames()
  }

  /**
   * Stores the attribute's expression for writes from later gestures, in a form that identifies the row without the row
   * variable. Call it from `createChildrenNodes`, while the row's variables are defined.
   */
  storeModifyableEl(name: string): string | null {
    return this.#attributes.storeExpression(name)
  }

  /** Returns the stored expression that changes of the attribute are written to, if there is one. */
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

  /** Removes a child from the tree; its element stays. Returns false if the node is not a child. */
  removeChild(child: ZovNode): boolean {
    const removed = this.#children.replace(child)
    if (removed) removed.#forgetModel()
    return removed !== undefined
  }

  /** Replaces a child with a new node. Returns false if the old node is not a child. */
  replaceChild(oldChild: ZovNode, newChild: ZovNode): boolean {
    const replaced = this.#children.replace(oldChild, newChild)
    if (replaced) replaced.#forgetModel()
    return replaced !== undefined
  }

  /** Returns the list itself, not a copy: copy it before removing children while iterating. */
  getChildren(facetName: string | null = null, stampKey: unknown = null): ZovNode[] {
    return this.#children.list(facetName, stampKey)
  }

  getFacets(stampKey: unknown = null): Map<string, ZovNode[]> {
    return this.#children.facets(stampKey)
  }

  /** Returns the children added since the node was last built, and clears their list. The caller has to build them. */
  takeUnbuiltChildren(): ZovNode[] {
    const unbuilt = this.#unbuilt ?? []
    this.#unbuilt = undefined
    return unbuilt
  }

  /** Puts children that could not be built back into the list, unless they have been removed. */
  postponeChildren(children: Iterable<ZovNode>): void {
    const postponed = Array.from(children).filter(child => this.#children.has(child))
    if (postponed.length > 0) this.#unbuilt = [...postponed, ...(this.#unbuilt ?? [])]
  }

  /**
   * Creates the child nodes of one row: all, or those of the named facets. Among the names, null stands for the
   * children outside the facets.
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
   * Updates the children after rows of a collection have changed. Each row in `keys` gets its new key, or is removed if
   * that is null. `createOthers` creates the children of new rows.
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
    // Released last, as the elements of removed rows may still be on the page.
    for (const { row, key } of rows) if (key === null) this.#children.releaseIds(row)
  }

  // Visits

  /** Returns true when the visit is complete. */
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

  /** Visits the children of one row. `facetNames` works as in {@link createStampedChildren}. */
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

  /** Returns the children that have elements. Flattenable children are replaced by their own rendered children. */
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

  /** Evaluates the attributes from the cache and creates the child nodes, which the caller has to initialise. */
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

  /**
   * Registers the node for changes of everything that its attributes read. A node in a row is registered for that row.
   */
  #follow(): void {
    this.#unfollow()
    const terms = this.#tag.findTerms()
    for (const term of this.#tag.converterTag?.findTerms() ?? []) {
      terms.push({ ...term, attribute: CONVERTER + term.attribute })
    }
    for (const term of terms) addDependent(term, this)
    // A copy has no spare capacity, which saves memory when there are thousands of rows.
    if (terms.length > 0) this.#terms = [...terms]
  }

  #unfollow(): void {
    for (const term of this.#terms) removeDependent(term, this)
    this.#terms = NOTHING
  }

  /** Returns the names of the attributes that read a term of the model. */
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

  /** Reads all attributes again. Returns those whose values have changed. */
  rereadAttributes(): ZovAttributeChange {
    if (this.#terms === NOTHING) {
      this.#follow()
      this.#attributes.renameExpressions()
    }
    return this.updateAttributes(NO_NAMES, new Set(this.#terms.map(({ attribute }) => attribute)))
  }

  /**
   * Reads attributes again: `changed` ones count as changed, `doubtful` ones only if their value differs. The names of
   * the converter tag's attributes begin with "converter_".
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
      // A format without a value is for the values of the gauge or the axis around it.
      if (this.#tag.getAttributes().has('value')) before.set('value', this.getAttribute('value'))
      else changes.__addChangedAttribute('value', undefined)
      this.#attributes.makeConverter()
    }
    for (const [name, value] of before) {
      // A value that is not loaded counts as changed when it arrives. Until then, a new converter may show the old one.
      const isRead = this.#attributes.read(name)
      if ((isRead && changed.has(name)) || this.getAttribute(name) !== value) {
        changes.__addChangedAttribute(name, value)
      }
    }
    if (this.isRendered() || this.#attributes.isComplete()) this.#state = ABLE_TO_RENDER
    return changes
  }

  /** Returns true when `rendered` has changed: no other attribute matters then. */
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

  /** Marks the nodes of a changed row as stale, except those that only read unchanged members of the row. */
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

  /** Marks the nodes of a moved row as stale, since the paths that they read and write have changed. */
  #collectMoved(readers: ZovNode[]): void {
    if (this.#terms.length > 0) readers.push(this)
    this.#unfollow()
    this.#children.forEach(child => {
      child.#collectMoved(readers)
    })
  }

  /**
   * Returns the nodes that have to read their attributes again, and clears their list. The caller has to update them.
   */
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

  /** Lets the handler update the element. Returns false when the element must be re-rendered. */
  refresh(changes: ZovAttributeChange): boolean {
    const handler = this.getTypeHandler()
    return handler?.refresh ? handler.refresh(this, changes) !== false : false
  }

  // Rendering

  /** Creates the root element. Returns `undefined` when the node is not rendered. */
  renderNode(): JQuery | undefined {
    const elements = this.renderElements()
    return elements.length > 0 ? $(elements) : undefined
  }

  /** Like `renderNode`, but without jQuery, for components with thousands of children. */
  renderElements(): HTMLElement[] {
    return renderTogether(() => renderElements(this))
  }

  /** Creates the root elements of the children. The handler inserts them where they belong. */
  renderSubNodes(facetName?: string | null, stampKey?: unknown): JQuery {
    return $(this.renderChildren(facetName, stampKey))
  }

  /** Like `renderSubNodes`, but without jQuery. */
  renderChildren(facetName?: string | null, stampKey?: unknown): HTMLElement[] {
    return renderTogether(() => this.getRenderedChildren(facetName, stampKey).flatMap(renderElements))
  }

  /** Re-renders the node's element, or that of its nearest ancestor on the page when it has none. */
  __rerenderNode(): void {
    const shown = findShownNode(this)
    if (shown) renderInPlace(shown)
  }
}
