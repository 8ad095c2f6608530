import { Deferred, type Promised } from '#base'
import { getLocalValue, isOutdated, isUnread, level, parse, readInputs, TreeNodeIterator } from '#el'
import type { ZovTag } from '../document/zov-tag.ts'
import { isRefusal } from '../messages/exception-records.ts'
import { setElValue } from '../model/expressions.ts'
import { logMessage } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'
import { getObjectValue } from '../utilities/values.ts'
import { type Converter, findConverterFactory } from './converters.ts'
import { findNodeInUse } from './elements.ts'
import { composeStyle } from './inline-style.ts'
import { isValueTrue } from './value-tests.ts'
import type { ZovNode } from './zov-node.ts'

const CONDITIONS = ['rendered', 'disabled', 'readOnly']

/**
 * The attribute values of one node: those read from the model, and state that handlers store. Literal values from the
 * page document stay in the tag.
 */
export class AttributeValues {
  readonly #node: ZovNode
  readonly #tag: ZovTag
  /** The `value` attribute as the model has it, and as it is displayed: a converter turns it into text. */
  #modelValue: unknown
  #shownValue: unknown
  /** All other attributes. Most nodes have none. */
  #others: Map<string, unknown> | undefined
  /** Null when a handler has ruled out conversion. */
  #converter: Converter | null | undefined
  #modifiable: Map<string, string> | undefined
  /** What the methods that an attribute calls depended on when their results were read. */
  #inputs: Map<string, string> | undefined
  /** The value still in the model after a validator refused another one. The user still sees the refused value. */
  #kept: { name: string; value: unknown } | undefined

  constructor(node: ZovNode) {
    this.#node = node
    this.#tag = node.getTag()
  }

  /** Returns the displayed value: `undefined` while it is not loaded, `null` when the model has null. */
  get(name: string): any {
    const value = this.#find(name)
    if (value !== undefined) return getObjectValue(value)
    return this.#tag.getLiteral(name) ?? (modes.dtmode ? this.#tag.getAttribute(name) : undefined)
  }

  /** Sets a value on the node without writing it to the model. */
  set(name: string, value: unknown): void {
    if (name === 'value') this.#shownValue = value
    else {
      this.#others ??= new Map()
      this.#others.set(name, value)
    }
  }

  #find(name: string): unknown {
    return name === 'value' ? this.#shownValue : this.#others?.get(name)
  }

  /** Returns the names of the attributes that have a value. */
  getNames(): string[] {
    const names = new Set([...this.#tag.getAttributeNames(), 'value', ...(this.#others?.keys() ?? [])])
    return [...names].filter(name => this.get(name) !== undefined)
  }

  // Reading from the model

  /**
   * Reads an attribute from the cache. Returns false when it is not cached; the attribute then keeps its current value.
   */
  read(name: string): boolean {
    const expression = this.#tag.evaluated.get(name)
    if (!expression || name === 'rendered' || modes.dtmode) return true
    const value =
      name === 'value' && this.#isIterating() ? this.#getRows(expression) : getLocalValue(expression)
    if (value === undefined || this.#keepsFormer(name, expression, value)) return false
    if (this.#kept?.name === name) {
      if (this.#kept.value === value) return true
      this.#kept = undefined
    }
    this.#setModelValue(name, name === 'inlineStyle' ? composeStyle(value) : value)
    return true
  }

  /** Whether the `rendered` attribute lets the node be shown; `undefined` while it is not loaded. */
  readRendered(): boolean | undefined {
    const expression = this.#tag.evaluated.get('rendered')
    if (!expression) return this.#tag.getLiteral('rendered') !== false
    const value = modes.dtmode || getLocalValue(expression)
    if (this.#keepsFormer('rendered', expression, value)) return isValueTrue(this.#find('rendered'))
    return value === undefined ? undefined : isValueTrue(value)
  }

  /**
   * Whether an attribute keeps the result of a method, because a later call has failed, or because the new result may be
   * over: a short lock must not take a field from the user, and a list that is empty for a moment would forget where they
   * have scrolled it. The result for other arguments would be wrong, except around a field that the user is in: it is only
   * asked for its text before a lock that is certain.
   */
  #keepsFormer(name: string, expression: string, value: unknown): boolean {
    if (value === undefined || !this.#tag.calling.has(name)) return false
    const inputs = readInputs(expression)
    const former = this.#inputs?.get(name)
    const isCondition = CONDITIONS.includes(name)
    const hasFailed = value === null && isUnread(expression)
    const isEmptied = name === 'value' && this.#isIterating() && Array.isArray(value) && value.length === 0
    const mayBeOver = (isCondition || isEmptied) && isOutdated(expression)
    const isKept = () => former === inputs || (isCondition && former !== undefined && this.#isInUse())
    if ((hasFailed || mayBeOver) && isKept()) return true
    this.#inputs ??= new Map()
    this.#inputs.set(name, inputs)
    return false
  }

  #isInUse(): boolean {
    let node: ZovNode | null | undefined = findNodeInUse()
    while (node && node !== this.#node) node = node.getParent()
    return node === this.#node
  }

  /** Whether the children cannot be created yet: they are repeated for each row of `value`, which is not loaded. */
  lacksRows(): boolean {
    return this.#isIterating() && this.#shownValue === undefined
  }

  #isIterating(): boolean {
    return this.#tag.evaluated.has('value') && this.#tag.getAttribute('var') !== undefined && !modes.dtmode
  }

  /** Whether everything that the element shows is loaded. */
  isComplete(): boolean {
    if (modes.dtmode) return true
    const { converterTag, evaluated } = this.#tag
    if (converterTag && this.#converter === undefined && findConverterFactory(converterTag.getName()))
      return false
    for (const name of evaluated.keys()) if (this.#find(name) === undefined) return false
    return true
  }

  // Writing to the model

  /**
   * Sets a value and writes it to the model. If that fails, the node gets its previous value back and the promise is
   * rejected. A value that a validator refuses stays on the node, as the model knows that it is invalid.
   */
  write(name: string, value: unknown): Promised {
    const before = this.#find(name)
    const modelValue = name === 'value' ? this.#modelValue : before
    this.#setModelValue(name, value)
    const shown = this.#find(name)
    const expression = this.#modifiable?.get(name) ?? this.#getExpression(name)
    const written = new Deferred()
    if (!expression) return written.resolve()
    const fail = (request: unknown, exception: unknown) => {
      if (this.#find(name) === shown) {
        this.#setModelValue(name, modelValue)
        this.set(name, before)
      }
      written.reject(request, exception)
    }
    setElValue({ name: expression, value })
      .done((request, answer) => {
        const refused = [answer].flat().find(pair => pair?.['.exception'])
        if (refused && !isRefusal(refused.value)) {
          fail(request, refused.value)
          return
        }
        this.#kept = refused && { name, value: getLocalValue(expression) }
        written.resolve()
      })
      .fail(fail)
    return written
  }

  /** Whether a validator has refused the value that the user sees. */
  isRefused(name: string): boolean {
    return this.#kept?.name === name
  }

  /** Lets the next update show the model's value again, even if it is still the same. */
  forgetRefused(): void {
    this.#kept = undefined
  }

  /** Stores an attribute's expression for later writes, in a form that identifies the row without the row variable. */
  storeExpression(name: string): string | null {
    const expression = this.#getExpression(name)
    if (!expression) return null
    const contextFree = parse(expression).toContextFreeExpression()
    this.#modifiable ??= new Map()
    // The model tracks refused values by path, and the path has changed.
    if (this.#modifiable.get(name) !== contextFree) this.#kept = undefined
    this.#modifiable.set(name, contextFree)
    return contextFree
  }

  getKeptExpression(name: string): string | undefined {
    return this.#modifiable?.get(name)
  }

  /** Updates the stored expressions after the node's row has moved. */
  renameExpressions(): void {
    for (const name of this.#modifiable?.keys() ?? []) this.storeExpression(name)
  }

  forgetExpressions(): void {
    this.#modifiable = undefined
  }

  #getExpression(name: string): string | undefined {
    return this.#tag.isAttributeElBound(name) ? this.#tag.getAttribute(name) : undefined
  }

  // Converting

  getConverter(): Converter | null {
    return this.#converter ?? null
  }

  setConverter(converter: Converter | null): void {
    if (converter === this.#converter) return
    this.#converter = converter
    this.#showValue()
  }

  /** Creates the converter that the page document specifies, once everything it needs is loaded. */
  makeConverter(): void {
    const tag = this.#converter === null ? undefined : this.#tag.converterTag
    const create = tag && findConverterFactory(tag.getName())
    if (create && !modes.dtmode && isLoaded(tag)) this.setConverter(create(tag))
  }

  /**
   * Returns the rows of `value`; those of a model collection through an iterator. A value without rows becomes null.
   */
  #getRows(expression: string): unknown {
    const rows = getLocalValue(expression)
    if (rows === undefined || Array.isArray(rows) || rows instanceof TreeNodeIterator) return rows
    if (rows?.['.type'] === 'TreeBindings') return new TreeNodeIterator(rows, 0)
    if (getObjectValue(rows) !== null) {
      const reason = `${expression} is neither a list nor a "collectionModel".`
      logMessage(level.SEVERE, 'getRows', 'MSG_CREATE_FAILED', this.#tag.getPrefixedName(), reason)
    }
    return null
  }

  #setModelValue(name: string, value: unknown): void {
    if (name === 'value') {
      this.#modelValue = value
      this.#showValue()
    } else this.set(name, value)
  }

  #showValue(): void {
    const value = this.#modelValue === undefined ? this.#tag.getLiteral('value') : this.#modelValue
    this.#shownValue = value === undefined ? value : (this.#converter?.getAsString(value) ?? value)
  }
}

/** Whether all values that a tag's attributes read are loaded. Missing ones are requested. */
export function isLoaded(tag: ZovTag): boolean {
  const values = [...tag.evaluated.values()].map(getLocalValue)
  return !values.includes(undefined)
}
