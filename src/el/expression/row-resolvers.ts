import { debugText } from '../core/debug-text.ts'
import {
  IllegalArgumentException,
  PropertyNotFoundException,
  PropertyNotWritableException,
} from '../core/exceptions.ts'
import { level, Performance } from '../core/logging.ts'
import { perf } from '../core/perf.ts'
import { BaseResolver } from './base-resolver.ts'
import type { ExpressionContext } from './context.ts'
import { localModel, type RowNode } from './local-model.ts'
import { memberOf, setMember } from './members.ts'

/** The "bindings" of a row. Each name resolves to the {@link Attribute} of that column. Created for every read. */
export class AttributeBinding {
  readonly '.type' = 'AttributeBinding'
  readonly tn: RowNode | Attribute

  constructor(owner: RowNode | Attribute) {
    this.tn = owner
  }

  getBindings(): unknown {
    return this.tn instanceof Attribute ? undefined : this.tn.getBindings()
  }

  getProvider(): unknown {
    return this.tn instanceof Attribute ? undefined : this.tn.getProvider()
  }

  toString(): string {
    return 'Attribute Bindings'
  }
}

/** One column of one row: its value, and the properties that the collection defines for the column. */
export class Attribute {
  readonly ab: AttributeBinding
  readonly '.type' = 'Attribute'
  readonly '.name': string

  constructor(binding: AttributeBinding, name: string) {
    this.ab = binding
    this['.name'] = name
  }

  getProperty(name: string): unknown {
    return memberOf(this.#column(), name)
  }

  setProperty(name: string, value: unknown): void {
    setMember(this.#column(), name, value)
  }

  getPropertyInputValue(): unknown {
    return memberOf(this.#provider(), this['.name'])
  }

  setPropertyInputValue(value: unknown): void {
    setMember(this.#provider(), this['.name'], value)
  }

  toString(): string {
    return `Attribute[${debugText(this.getPropertyInputValue())}]`
  }

  #column(): object {
    return this.#known(memberOf(this.ab.getBindings(), this['.name']))
  }

  #provider(): object {
    return this.#known(this.ab.getProvider())
  }

  #known(record: unknown): object {
    if (typeof record === 'object' && record !== null) return record
    throw new PropertyNotFoundException(`unknown property ${this['.name']}`)
  }
}

/** Resolves the members of records with one particular ".type". */
abstract class TypedResolver extends BaseResolver {
  protected abstract readonly type: string

  isResolvable(base: unknown): boolean {
    return typeof base === 'object' && base !== null && (base as { '.type'?: unknown })['.type'] === this.type
  }

  protected override findTyped(_context: ExpressionContext, base: object, property: string): unknown {
    return memberOf(base, property)
  }
}

export class AttributeELResolver extends TypedResolver {
  protected readonly type = 'Attribute'

  protected find(_context: ExpressionContext, attribute: Attribute, property: string): unknown {
    if (property === 'bindings') return new AttributeBinding(attribute)
    return property === 'inputValue' ? attribute.getPropertyInputValue() : attribute.getProperty(property)
  }

  protected store(_context: ExpressionContext, attribute: Attribute, property: string, value: unknown): void {
    if (property === 'inputValue') attribute.setPropertyInputValue(value)
    else attribute.setProperty(property, value)
  }
}

export class AttributeBindingELResolver extends TypedResolver {
  protected readonly type = 'AttributeBinding'

  protected find(_context: ExpressionContext, binding: AttributeBinding, property: string): unknown {
    return new Attribute(binding, property)
  }

  protected store(
    _context: ExpressionContext,
    binding: AttributeBinding,
    property: string,
    value: unknown,
  ): void {
    setMember(binding, property, value)
  }
}

export class TreeNodeELResolver extends TypedResolver {
  protected readonly type = 'quorix.tavoqv.bindings.dbf.TreeNode'

  protected find(_context: ExpressionContext, row: RowNode, property: string): unknown {
    if (property === 'bindings') return new AttributeBinding(row)
    if (property.toLowerCase() === 'rowkey') return row.rowKey()
    const provider = row.getProvider()
    return property === 'dataProvider' ? provider : memberOf(provider, property)
  }

  protected store(_context: ExpressionContext, row: RowNode, property: string, value: unknown): void {
    const isOwn = property === 'bindings' || property === 'dataProvider'
    const target = isOwn ? row : row.getProvider()
    if (!target) throw new PropertyNotWritableException(property)
    setMember(target, property, value)
  }
}

const ITERATOR = 'iterator'

/** Resolves the members of the collection model behind a list. Every read of "iterator" returns a new one. */
export class TreeBindingsELResolver extends TypedResolver {
  protected readonly type = 'TreeBindings'

  protected find(_context: ExpressionContext, collection: object, property: string): unknown {
    if (property === ITERATOR) return createIterator(collection)
    return knownMember(collection, property)
  }

  protected store(_context: ExpressionContext, collection: object, property: string, value: unknown): void {
    if (property === ITERATOR) throw new PropertyNotWritableException('resolver is read-only')
    if (!Object.hasOwn(collection, property)) {
      throw new IllegalArgumentException('value is not a AttributeBindings object')
    }
    setMember(collection, property, value)
  }

  protected override findTyped(_context: ExpressionContext, collection: object, property: string): unknown {
    return property === 'collectionModel'
      ? memberOf(collection, 'bindings')
      : knownMember(collection, property)
  }
}

/**
 * Returns a member of a collection model. Throws if there is none, so that no other resolver is asked and the
 * expression is sent to the Java layer.
 */
function knownMember(collection: object, property: string): unknown {
  const value = memberOf(collection, property)
  if (value === undefined) throw new PropertyNotFoundException(property)
  return value
}

function createIterator(collection: object): unknown {
  const name = 'tavo.qv.internal.el.TreeBindingsELResolver'
  const iterator = localModel.createIterator(collection)
  if (Performance.isLoggable(level.FINER)) {
    perf.snapshot(name, `resolved iterator with ${iterator.getCachedRowCount(0)} rows cached.`)
  }
  return iterator
}
