import type { Callbacks, ChannelRequest } from './protocol.ts'
import { JavaScriptVariables } from './variables.ts'

/**
 * What expressions are evaluated against: the root variables, the resolvers that walk from them, and the
 * functions by which the native side is reached.
 */
export class JavaScriptContext {
  #variables = new JavaScriptVariables()
  #functions = new JavaScriptFunctions()
  #resolved = false

  getELResolver(): any {
    throw new Error('not built yet')
  }

  getFunctionMapper(): JavaScriptFunctions {
    return this.#functions
  }

  getVariableMapper(): JavaScriptVariables {
    return this.#variables
  }

  /** Whether the last resolver that was asked has taken the property. */
  isPropertyResolved(): boolean {
    return this.#resolved
  }

  setPropertyResolved(resolved: boolean): void {
    this.#resolved = resolved
  }

  setVariable<Value>(name: string, value: Value): Value {
    return this.#variables.setVariable(name, value)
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

  /** The path with an alias at its beginning replaced by what the alias stands for. */
  uncompressReference(path: string): string {
    const dot = path.indexOf('.')
    const root = dot > 0 ? path.slice(0, dot) : path
    const full = this.#variables.resolveWeakReference(root)
    return full === undefined ? path : full + path.slice(root.length)
  }

  invokeJavaMethod(_request: ChannelRequest, _success: Callbacks, _failed: Callbacks): void {
    throw new Error('not built yet')
  }

  /** Calls the function that is registered for the command under "Security". */
  invokeSecurityMethod(
    command: string,
    username?: unknown,
    password?: unknown,
    tenantname?: unknown,
  ): unknown {
    return this.#functions.resolveFunction('Security', command)!(username, password, tenantname)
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

/** The one context of the web view. Its root variables are the local cache of the model. */
export const context = new JavaScriptContext()
