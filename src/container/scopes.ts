import type { Application } from './application.ts'
import { parse, type Roots } from './expression.ts'

/** A bean that a task flow defines. It is created when an expression first uses it, and discarded with its scope. */
export interface BeanDefinition {
  beanName: string
  fqnClassname: string
  scope: string
  props: { name: string; type: string; value: string }[]
}

/** Holds the root variables of expressions, and manages their lifetimes. */
export class Scopes implements Roots {
  /** The page, or the activity of a task flow, whose bindings are current. */
  context = ''
  #definitions: BeanDefinition[] = []
  readonly #application: Application
  readonly #variables: Map<string, unknown>
  readonly #outerPageFlows: unknown[] = []

  constructor(application: Application, validationScope: object) {
    this.#application = application
    this.#variables = new Map<string, unknown>([
      ['applicationScope', { configuration: application.configuration ?? {} }],
      ['preferenceScope', application.preferences ?? {}],
      ['pageFlowScope', {}],
      ['viewScope', {}],
      ['validationScope', validationScope],
      ['deviceScope', { device: {}, hardware: { screen: {} } }],
    ])
  }

  get(name: string): unknown {
    if (this.#variables.has(name)) return this.#variables.get(name)
    if (name === 'bindings') return this.#bindings
    const { beans = {} } = this.#application
    if (Object.hasOwn(beans, name)) return beans[name]
    const definition = this.#definitions.find(({ beanName }) => beanName === name)
    if (!definition) throw new Error(`There is no bean or scope "${name}".`)
    return this.#withBean(definition)[name]
  }

  set(name: string, value: unknown): void {
    const { beans = {} } = this.#application
    if (!Object.hasOwn(beans, name)) throw new Error(`"${name}" cannot be written.`)
    beans[name] = value
  }

  defineVariable(name: string, value: object): void {
    this.#variables.set(name, value)
  }

  /** Starts a new page flow. Returns the names of the root variables that have new values because of it. */
  pushPageFlow(): string[] {
    this.#outerPageFlows.push(this.#variables.get('pageFlowScope'))
    return this.#begin('pageFlow', {})
  }

  popPageFlow(): string[] {
    if (!this.#outerPageFlows.length) throw new Error('There is no page-flow scope to return to.')
    return this.#begin('pageFlow', this.#outerPageFlows.pop())
  }

  beginView(): string[] {
    const changed = this.#begin('view', {})
    this.#addBeans()
    return changed
  }

  set definitions(definitions: BeanDefinition[]) {
    this.#definitions = definitions
    this.#addBeans()
  }

  /** Adds the beans to their scopes: `#{pageFlowScope.order}` is the same as `#{order}`. */
  #addBeans(): void {
    for (const definition of this.#definitions) this.#withBean(definition)
  }

  /**
   * Returns the scope of a bean, after adding the bean if it is missing. When a flow has returned, its last page still
   * reads the flow's beans, but in the scope of the caller.
   */
  #withBean(definition: BeanDefinition): Record<string, unknown> {
    const scope = this.#scopeOf(definition)
    const { beanName } = definition
    if (Object.hasOwn(scope, beanName)) return scope
    const keep = (value: unknown) => Object.defineProperty(scope, beanName, { value, writable: true })
    return Object.defineProperty(scope, beanName, {
      get: () => keep(this.#createBean(definition))[beanName],
      set: keep,
      enumerable: true,
      configurable: true,
    })
  }

  #begin(scope: 'pageFlow' | 'view', value: unknown): string[] {
    this.#variables.set(`${scope}Scope`, value)
    const beans = this.#definitions.filter(definition => definition.scope === scope)
    return [`${scope}Scope`, ...beans.map(({ beanName }) => beanName)]
  }

  get #bindings(): object {
    const { bindings = {} } = this.#application
    const withoutSlash = (path: string) => path.replace(/^\//, '')
    const path = Object.keys(bindings).find(key => withoutSlash(key) === withoutSlash(this.context))
    return path === undefined ? {} : bindings[path]!
  }

  #scopeOf({ scope }: BeanDefinition): Record<string, unknown> {
    const name = scope === 'pageFlow' || scope === 'view' ? `${scope}Scope` : 'applicationScope'
    return this.#variables.get(name) as Record<string, unknown>
  }

  #createBean({ fqnClassname, props }: BeanDefinition): object {
    const { classes = {} } = this.#application
    if (!Object.hasOwn(classes, fqnClassname)) throw new Error(`There is no class ${fqnClassname}.`)
    const bean = new classes[fqnClassname]!() as Record<string, unknown>
    for (const { name, type, value } of props) bean[name] = convert(parse(value).evaluate(this), type)
    return bean
  }
}

/** Converts a property that a task flow specifies as text to its declared type. */
function convert(value: unknown, type: string): unknown {
  if (typeof value !== 'string') return value
  if (/\b(Integer|Long|Short|Double|Float|BigDecimal|int|long|double|float)$/.test(type)) return Number(value)
  return /\b[Bb]oolean$/.test(type) ? value === 'true' : value
}
