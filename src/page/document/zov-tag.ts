import { isCall, parse, type Term, textOfTerm } from '#el'
import { markStyle } from '../node/inline-style.ts'
import { findTypeHandler, type TypeHandler } from '../node/type-handler.ts'
import { isValueTrue } from '../node/value-tests.ts'
import { ZovNode } from '../node/zov-node.ts'
import { CORE_NAMESPACE, isEvaluated, isUITag } from './vocabulary.ts'

const CONVERTERS = ['convertNumber', 'convertDateTime']
const POPUP_BEHAVIORS = ['showPopupBehavior', 'closePopupBehavior']

/** A term of the model that an attribute reads. */
export interface Reading extends Term {
  attribute: string
}

/** An element of a page document. It is immutable and shared by all its nodes, such as those of different rows. */
export class ZovTag {
  /** The last part of the ids of the tag's nodes. */
  readonly idPart: string
  /** The attributes that follow the model, with their expressions. */
  readonly evaluated: ReadonlyMap<string, string>
  /** The names of the attributes whose expressions call methods. */
  readonly calling: ReadonlySet<string>
  /** The child tag that specifies how `value` is formatted. */
  readonly converterTag: ZovTag | undefined
  readonly popupBehaviors: readonly ZovTag[]
  /** The classes by which style sheets identify the tag's elements. */
  readonly className: string
  readonly #parent: ZovTag | null
  readonly #namespace: string | null
  readonly #prefixedName: string
  readonly #name: string
  readonly #text: string
  readonly #attributes: ReadonlyMap<string, string>
  /** Whether the page always has one element for the tag. Others may be alternatives with the same id. */
  readonly #isLasting: boolean
  readonly #literals = new Map<string, string | boolean>()
  readonly #children: readonly ZovTag[]
  #childrenUITags: readonly ZovTag[] | undefined
  #childrenFacetTags: readonly ZovTag[] | undefined
  #handler: TypeHandler<any> | null = null

  constructor(parent: ZovTag | null, element: Element, ids = new DocumentIds()) {
    this.#parent = parent
    this.#namespace = element.namespaceURI
    this.#prefixedName = element.nodeName
    this.#name = element.localName
    this.className = `zov-node ${this.#prefixedName.replace(':', '-')}`

    const attributes = new Map(Array.from(element.attributes, ({ name, value }) => [name, value]))
    const id = attributes.get('id')
    this.#isLasting =
      (!parent || (parent.#isLasting && !parent.#attributes.has('var'))) &&
      !attributes.has('rendered') &&
      this.#name !== 'panelItem'
    // A tag without nodes, such as a converter, does not need its id for an element.
    this.idPart = ids.choose(id, this.#isLasting && this.isUITag())
    if (id === undefined) attributes.set('id', this.idPart)
    this.#attributes = attributes
    this.evaluated = new Map(
      [...attributes]
        .filter(([name, text]) => isEvaluated(name, text))
        .map(([name, text]) => [name, name === 'inlineStyle' ? markStyle(text) : text]),
    )
    this.calling = new Set([...this.evaluated.keys()].filter(name => callsMethod(attributes.get(name)!)))
    for (const [name, text] of attributes) {
      if (!text.includes('#{')) this.#literals.set(name, name === 'rendered' ? isValueTrue(text) : text)
    }

    this.#text = findText(element)
    this.#children = Array.from(element.children, child => new ZovTag(this, child, ids))
    const core = this.getChildren(CORE_NAMESPACE)
    this.converterTag = core.find(child => CONVERTERS.includes(child.#name))
    this.popupBehaviors = core.filter(child => POPUP_BEHAVIORS.includes(child.#name))
  }

  getNamespace(): string | null {
    return this.#namespace
  }

  /** Returns the name as written, such as "zov:inputText". */
  getPrefixedName(): string {
    return this.#prefixedName
  }

  getName(): string {
    return this.#name
  }

  getParent(): ZovTag | null {
    return this.#parent
  }

  /** Returns the first text inside the element, or an empty text. */
  getTextContent(): string {
    return this.#text
  }

  /** Returns all tags with this name among this tag and its descendants, in document order. */
  findTags(namespace: string, name: string): ZovTag[] {
    const found = this.#children.flatMap(child => child.findTags(namespace, name))
    return this.#namespace === namespace && this.#name === name ? [this, ...found] : found
  }

  /** Returns the child tags, optionally only those with a given namespace or name. */
  getChildren(namespace?: string | null, name?: string | null): ZovTag[] {
    return this.#children.filter(
      child => (!namespace || child.#namespace === namespace) && (!name || child.#name === name),
    )
  }

  getChildrenFacetTags(): readonly ZovTag[] {
    return (this.#childrenFacetTags ??= this.getChildren(CORE_NAMESPACE, 'facet'))
  }

  getChildFacetTag(name: string): ZovTag | null {
    return this.getChildrenFacetTags().find(facet => facet.getAttribute('name') === name) ?? null
  }

  getChildrenUITags(): readonly ZovTag[] {
    return (this.#childrenUITags ??= this.#children.filter(child => child.isUITag()))
  }

  getAttributeNames(): string[] {
    return [...this.#attributes.keys()]
  }

  isAttributeElBound(name: string): boolean {
    return this.#attributes.get(name)?.includes('#{') ?? false
  }

  /** Returns the text as written, without evaluating it; `undefined` when the document does not specify it. */
  getAttribute(name: string): string | undefined {
    return this.#attributes.get(name)
  }

  getAttributes(): ReadonlyMap<string, string> {
    return this.#attributes
  }

  /** Returns the terms of the model that the attributes read, as data-change listeners receive them. */
  getElDependencies(): string[] {
    return [...new Set(this.findTerms().map(textOfTerm))]
  }

  /** Returns the names of the attributes that read the term. */
  getAttributesForElDependency(term: string): string[] {
    return this.findTerms().flatMap(read => (textOfTerm(read) === term ? read.attribute : []))
  }

  /** Returns the terms that the attributes read, each with its attribute. Within a row, these are terms of that row. */
  findTerms(): Reading[] {
    const terms: Reading[] = []
    for (const [attribute, expression] of this.evaluated) {
      for (const { row, name } of termsOf(expression)) terms.push({ row, name, attribute })
    }
    return terms
  }

  /** Returns the value of an attribute that is not an expression. */
  getLiteral(name: string): string | boolean | undefined {
    return this.#literals.get(name)
  }

  isUITag(): boolean {
    return isUITag(this.#prefixedName)
  }

  /** Returns the name and the children of a facet, or null for any other tag. */
  getFacet(): { name: string | undefined; children: readonly ZovTag[] } | null {
    if (this.#prefixedName !== 'zov:facet') return null
    return { name: this.getAttribute('name'), children: this.#children }
  }

  /** Creates a node, which is not initialised yet. Returns null for a tag that is not a component. */
  buildZovNode(parent: ZovNode | null, stampKey?: unknown): ZovNode | null {
    return this.isUITag() ? new ZovNode(parent, this, stampKey) : null
  }

  getTypeHandler(): TypeHandler<any> | null {
    return (this.#handler ??= findTypeHandler(this.#prefixedName))
  }
}

/** Makes the ids of the elements of a page unique, by which they are found. */
class DocumentIds {
  #count = 0
  readonly #taken = new Set<string>()

  /** Returns the id in the document, or a new one if there is none or another element always has it. */
  choose(id: string | undefined, isLasting: boolean): string {
    // An id may be an expression, which can be read like any attribute. But element ids cannot wait for its value.
    if (id === undefined || id.includes('#{') || (isLasting && this.#taken.has(id)))
      return `_auto${this.#count++}`
    if (isLasting) this.#taken.add(id)
    return id
  }
}

function findText(element: Element): string {
  const texts = Array.from(element.childNodes)
    .filter(({ nodeType }) => nodeType === Node.TEXT_NODE || nodeType === Node.CDATA_SECTION_NODE)
    .map(({ nodeValue }) => nodeValue!)
  // Skips the white space before an indented section.
  return texts.find(text => text.trim()) ?? texts[0] ?? ''
}

function callsMethod(expression: string): boolean {
  // Most expressions have no brackets, and need not be parsed yet.
  return isCall(expression) && termsOf(expression).some(({ name }) => isCall(name))
}

/** Returns the terms of an expression. An invalid one has none: the error is reported when it is evaluated. */
function termsOf(expression: string): Term[] {
  try {
    return parse(expression).findTerms()
  } catch {
    return []
  }
}
