import { parse, type Term, textOfTerm } from '#el'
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

/** One element of a page document. It never changes; every node of the element, row after row, refers to it. */
export class ZovTag {
  /** What the ids of the tag's nodes end in. */
  readonly idPart: string
  /** The attributes that follow the model, with their expressions. */
  readonly evaluated: ReadonlyMap<string, string>
  /** The child tag that says how `value` is shown. */
  readonly converterTag: ZovTag | undefined
  readonly popupBehaviors: readonly ZovTag[]
  /** The classes by which the style sheet knows the tag's elements. */
  readonly className: string
  readonly #parent: ZovTag | null
  readonly #namespace: string | null
  readonly #prefixedName: string
  readonly #name: string
  readonly #text: string
  readonly #attributes: ReadonlyMap<string, string>
  readonly #literals = new Map<string, string | boolean>()
  readonly #children: readonly ZovTag[]
  #childrenUITags: readonly ZovTag[] | undefined
  #childrenFacetTags: readonly ZovTag[] | undefined
  #handler: TypeHandler<any> | null = null

  /** The counter numbers the tags of one document that have no id of their own. */
  constructor(parent: ZovTag | null, element: Element, counter = { next: 0 }) {
    this.#parent = parent
    this.#namespace = element.namespaceURI
    this.#prefixedName = element.nodeName
    this.#name = element.localName
    this.className = `zov-node ${this.#prefixedName.replace(':', '-')}`

    const attributes = new Map(Array.from(element.attributes, ({ name, value }) => [name, value]))
    const id = attributes.get('id')
    // An id that is an expression can be read by name, but no element can wait for its value.
    this.idPart = id === undefined || id.includes('#{') ? `_auto${counter.next++}` : id
    if (id === undefined) attributes.set('id', this.idPart)
    this.#attributes = attributes
    this.evaluated = new Map([...attributes].filter(([name, text]) => isEvaluated(name, text)))
    for (const [name, text] of attributes) {
      if (!text.includes('#{')) this.#literals.set(name, name === 'rendered' ? isValueTrue(text) : text)
    }

    this.#text = findText(element)
    this.#children = Array.from(element.children, child => new ZovTag(this, child, counter))
    const core = this.getChildren(CORE_NAMESPACE)
    this.converterTag = core.find(child => CONVERTERS.includes(child.#name))
    this.popupBehaviors = core.filter(child => POPUP_BEHAVIORS.includes(child.#name))
  }

  getNamespace(): string | null {
    return this.#namespace
  }

  /** The name as written, such as "zov:inputText". */
  getPrefixedName(): string {
    return this.#prefixedName
  }

  getName(): string {
    return this.#name
  }

  getParent(): ZovTag | null {
    return this.#parent
  }

  /** The first text inside the element, or the empty text. */
  getTextContent(): string {
    return this.#text
  }

  /** All tags of that name from this one down, in document order. */
  findTags(namespace: string, name: string): ZovTag[] {
    const found = this.#children.flatMap(child => child.findTags(namespace, name))
    return this.#namespace === namespace && this.#name === name ? [this, ...found] : found
  }

  /** The child tags, of one namespace and of one name where these are given. */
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

  /** The text as written: an expression is not evaluated. Absent when the document does not say it. */
  getAttribute(name: string): string | undefined {
    return this.#attributes.get(name)
  }

  getAttributes(): ReadonlyMap<string, string> {
    return this.#attributes
  }

  /** The terms of the model that the attributes read, as the listeners of data changes hear of them. */
  getElDependencies(): string[] {
    return [...new Set(this.findTerms().map(textOfTerm))]
  }

  /** The attributes that read the term. */
  getAttributesForElDependency(term: string): string[] {
    return this.findTerms().flatMap(read => (textOfTerm(read) === term ? read.attribute : []))
  }

  /** The terms with the attributes that read them. Within a row, these are terms of that row. */
  findTerms(): Reading[] {
    const terms: Reading[] = []
    for (const [attribute, expression] of this.evaluated) {
      for (const { row, name } of termsOf(expression)) terms.push({ row, name, attribute })
    }
    return terms
  }

  /** The value of an attribute that the document itself says. */
  getLiteral(name: string): string | boolean | undefined {
    return this.#literals.get(name)
  }

  isUITag(): boolean {
    return isUITag(this.#prefixedName)
  }

  /** For a facet its name and what stands in it. */
  getFacet(): { name: string | undefined; children: readonly ZovTag[] } | null {
    if (this.#prefixedName !== 'zov:facet') return null
    return { name: this.getAttribute('name'), children: this.#children }
  }

  /** A new node, not initialised yet; none for a tag that is no component. */
  buildZovNode(parent: ZovNode | null, stampKey?: unknown): ZovNode | null {
    return this.isUITag() ? new ZovNode(parent, this, stampKey) : null
  }

  getTypeHandler(): TypeHandler<any> | null {
    return (this.#handler ??= findTypeHandler(this.#prefixedName))
  }
}

function findText(element: Element): string {
  const texts = Array.from(element.childNodes)
    .filter(({ nodeType }) => nodeType === Node.TEXT_NODE || nodeType === Node.CDATA_SECTION_NODE)
    .map(({ nodeValue }) => nodeValue!)
  // The white space before an indented section is not meant.
  return texts.find(text => text.trim()) ?? texts[0] ?? ''
}

/** An expression that cannot be parsed depends on nothing; reading it reports the mistake. */
function termsOf(expression: string): Term[] {
  try {
    return parse(expression).findTerms()
  } catch {
    return []
  }
}
