import type { ELResolver, ExpressionContext } from '../expression/context.ts'
import { asFragment } from '../expression/fragments.ts'
import { createResolverChain } from '../expression/resolver-chain.ts'
import type { Callbacks } from './callbacks.ts'
import { VMChannel } from './channel.ts'
import type { ChannelRequest } from './protocol.ts'
import { security } from './security.ts'
import { JavaScriptVariables } from './variables.ts'

/**
 * What expressions are evaluated against: the root variables, the resolvers that follow paths from them, and the
 * functions that call the native side.
 */
export class JavaScriptContext implements ExpressionContext {
  #resolver: ELResolver | null
  #variables = new JavaScriptVariables()
  #functions = new JavaScriptFunctions()
  #objects: Map<unknown, unknown> | null = null
  #channel: VMChannel | undefined
  #hasSecurity = false
  #resolved = false
  isAnswered = false

  constructor(resolver: ELResolver | null = null) {
    this.#resolver = resolver
  }

  /** Returns the resolver chain. The first call creates the missing root scopes. */
  getELResolver(): ELResolver {
    if (!this.#resolver) {
      this.#resolver = createResolverChain()
      for (const [name, scope] of Object.entries(createRootScopes())) {
        if (this.#variables.resolveVariable(name) === undefined) this.setVariable(name, scope)
      }
    }
    return this.#resolver
  }

  setELResolver(resolver: ELResolver | null): void {
    this.#resolver = resolver
  }

  getFunctionMapper(): JavaScriptFunctions {
    return this.#functions
  }

  setFunction(prefix: string, localName: string, run: ContextFunction): void {
    this.#functions.setFunction(prefix, localName, run)
  }

  getVariableMapper(): JavaScriptVariables {
    return this.#variables
  }

  isPropertyResolved(): boolean {
    return this.#resolved
  }

  setPropertyResolved(resolved: boolean): void {
    this.#resolved = resolved
  }

  setVariable<Value>(name: string, value: Value, place?: string): Value {
    return this.#variables.setVariable(name, value, place)
  }

  removeVariable(name: string): void {
    this.#variables.removeVariable(name)
  }

  clearWeakReferences(): void {
    this.#variables.clearWeakReferences()
  }

  getWeakReference(path: string): string | undefined {
    return this.#variables.getWeakReference(path)
  }

  addCompressedReference(path: string): string {
    return this.#variables.addCompressedReference(path)
  }

  removeCompressedReference(path: string): void {
    this.#variables.removeCompressedReference(path)
  }

  /** Expands the alias at the beginning of a path, if there is one. */
  uncompressReference(path: string): string {
    const dot = path.indexOf('.')
    const root = dot > 0 ? path.slice(0, dot) : path
    const full = this.#variables.resolveWeakReference(root)
    return full === undefined ? path : full + path.slice(root.length)
  }

  invokeJavaMethod(request: ChannelRequest, success: Callbacks, failed: Callbacks): void {
    this.#channel ??= new VMChannel(this)
    this.#channel.nonBlockingCall(request, success, failed)
  }

  /** Calls the function that is registered for a command under "Security". Scripts may replace the default ones. */
  invokeSecurityMethod(
    command: string,
    username?: unknown,
    password?: unknown,
    tenantname?: unknown,
  ): unknown {
    if (!this.#hasSecurity) security(this)
    this.#hasSecurity = true
    return this.#functions.resolveFunction('Security', command)!(username, password, tenantname)
  }

  /** Returns an object that a script has put into the context or, without a key, all of them. */
  getContext(key?: unknown): unknown {
    return key === undefined || !this.#objects ? this.#objects : this.#objects.get(key)
  }

  putContext(key: unknown, object: unknown): void {
    this.#objects ??= new Map()
    if (key === undefined || key === null) throw new Error('invalid key')
    if (object === undefined || object === null) throw new Error('invalid context object')
    this.#objects.set(key, object)
  }

  toString(): string {
    return `[ ELContext: ${[...(this.#objects?.keys() ?? [])].join(', ')} ]`
  }
}

type ContextFunction = (...args: any[]) => unknown

export class JavaScriptFunctions {
  #functions = new Map<string, ContextFunction>()

  resolveFunction(prefix: string, localName: string): ContextFunction | undefined {
    return this.#functions.get(`${prefix}:${localName}`)
  }

  setFunction(prefix: string, localName: string, run: ContextFunction): void {
    this.#functions.set(`${prefix}:${localName}`, run)
  }
}

function createRootScopes(): Record<string, object> {
  return {
    viewScope: {},
    pageFlowScope: {},
    applicationScope: {},
    preferenceScope: {},
    validationScope: {},
    deviceScope: { device: asFragment({}), hardware: asFragment({ screen: asFragment({}) }) },
  }
}

/** The only context of the web view. Its root variables are the local cache of the model. */
export const context = new JavaScriptContext()
