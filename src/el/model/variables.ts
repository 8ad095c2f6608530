import { perf } from '../core/perf.ts'
import { asFragment } from '../expression/fragments.ts'

/** The scopes of the Java layer. Only the members that have been read are cached. */
const SCOPES = new Set([
  'applicationScope',
  'bindings',
  'deviceScope',
  'pageFlowScope',
  'preferenceScope',
  'validationScope',
  'viewScope',
])

interface Variable {
  name: string
  value: unknown
  /** The position in the order in which the variables were added. */
  position: number
  /** The path of the value in the model, for an element of a plain list. Rows of collections know their own path. */
  place?: string
}

/** The root variables of an expression context, among them the short aliases of long paths. */
export class JavaScriptVariables {
  /** All variables except aliases: lists set and remove a variable for each row, which is slow in a large map. */
  #variables = new Map<string, Variable>()
  #aliasesByName = new Map<string, Variable>()
  #aliases = new Map<string, Variable[]>()
  #added = 0
  #nextAlias = 0
  /** The names of removed aliases. */
  #freeAliases: string[] = []

  resolveVariable(name: string): any {
    return this.#find(name)?.value
  }

  /** Returns the path of the list element that a row variable stands for. */
  resolvePlace(name: string): string | undefined {
    return this.#variables.get(name)?.place
  }

  setVariable<Value>(name: string, value: Value, place?: string): Value {
    const variable = this.#find(name) ?? { name, value, position: this.#added++, place }
    this.#forgetAlias(variable)
    variable.value = SCOPES.has(name) ? asFragment(value) : value
    variable.place = place
    const path = aliasedPath(value)
    if (path === undefined) this.#variables.set(name, variable)
    else {
      this.#variables.delete(name)
      this.#aliasesByName.set(name, variable)
      this.#aliases.set(path, [...(this.#aliases.get(path) ?? []), variable])
    }
    return value
  }

  removeVariable(name: string): void {
    const variable = this.#find(name)
    if (!variable) return
    this.#forgetAlias(variable)
    this.#variables.delete(name)
  }

  clearWeakReferences(): void {
    for (const { name } of [...this.#aliases.values()].flat()) {
      perf.trace('JavaScriptVariables.clearWeakReferences', `removing weak ref - ${name}`)
      this.removeVariable(name)
    }
    this.#nextAlias = 0
    this.#freeAliases = []
  }

  /** Returns the path that a variable stands for, if it is an alias. */
  resolveWeakReference(name: string): string | undefined {
    return aliasedPath(this.resolveVariable(name))
  }

  /** Returns the name of the first alias of exactly this path. */
  findMatchingWeakReference(path: string): string | undefined {
    return earliest(this.#aliases.get(path))?.name
  }

  /** Returns the path with its beginning replaced by the alias that covers it, or undefined if there is none. */
  getWeakReference(path: string): string | undefined {
    const covering: Variable[] = []
    for (let end = 1; end <= path.length; end++) {
      // An alias can only replace whole names.
      if (end < path.length && path[end] !== '.' && path[end] !== '[') continue
      const aliases = this.#aliases.get(path.slice(0, end))
      if (aliases) covering.push(...aliases)
    }
    const alias = earliest(covering)
    if (!alias) return undefined
    const short = alias.name + path.slice(aliasedPath(alias.value)!.length)
    perf.trace('JavaScriptVariables.getWeakReference', `just found weak ref - ${short}`)
    return short
  }

  /** Returns the alias of a path, and creates it if there is none. */
  addCompressedReference(path: string): string {
    const known = this.findMatchingWeakReference(path)
    if (known !== undefined) return known
    const name = this.#freeAliases.pop() ?? `_${this.#nextAlias++}`
    this.setVariable(name, { '.weakref': path })
    perf.trace('JavaScriptVariables.addCompressedReference', `just added a weak ref - ${name} = ${path}`)
    return name
  }

  /** Removes the alias that was created for a path. */
  removeCompressedReference(path: string): void {
    const name = this.findMatchingWeakReference(path)
    if (!name || !/^_\d+$/.test(name)) return
    this.removeVariable(name)
    this.#freeAliases.push(name)
  }

  #find(name: string): Variable | undefined {
    return this.#variables.get(name) ?? this.#aliasesByName.get(name)
  }

  #forgetAlias(variable: Variable): void {
    const path = aliasedPath(variable.value)
    if (path === undefined) return
    this.#aliasesByName.delete(variable.name)
    const others = this.#aliases.get(path)?.filter(other => other !== variable)
    if (others?.length) this.#aliases.set(path, others)
    else this.#aliases.delete(path)
  }
}

function aliasedPath(value: unknown): string | undefined {
  const path = (value as { '.weakref'?: unknown } | null | undefined)?.['.weakref']
  return typeof path === 'string' ? path : undefined
}

function earliest(variables: readonly Variable[] = []): Variable | undefined {
  let early = variables[0]
  for (const next of variables) if (next.position < early!.position) early = next
  return early
}
