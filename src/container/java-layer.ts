import type { Application } from './application.ts'
import { Collection, CollectionModel } from './collection.ts'
import { containerUtilities } from './container-utilities.ts'
import { type Expression, parse } from './expression.ts'
import { findProperty } from './members.ts'
import { type BeanDefinition, Scopes } from './scopes.ts'
import { ValidationScope } from './validation-scope.ts'
import { type DataChangeEvent, WebViewCopy } from './web-view-copy.ts'
import {
  type ChannelRequest,
  fromWire,
  type Json,
  type JsonRecord,
  toAnswer,
  toCollectionModel,
  toExceptionRecord,
  toRecord,
  toWire,
} from './wire.ts'

/** The static methods of a Java class. They take and return JSON values. */
export type Service = Record<string, (...params: any[]) => Json | undefined>

interface NameValuePair {
  name: string
  value: Json
  /** Whether the value is an expression that the Java layer has to evaluate. */
  '.valueref'?: boolean
}

/** Calls that leave the model unchanged, except for `validationScope`, which records the values that were read. */
const READS = new Set(['getValue', 'getKeys', 'fetchSetRelativeTo'])

/** The Java classes that the web view calls, and the model behind them. */
export class JavaLayer {
  readonly #application: Application
  readonly #validation = new ValidationScope()
  readonly #scopes: Scopes
  #instanceId: Json = null
  readonly #copy = new WebViewCopy()
  readonly #services: Record<string, Service>
  /** The calls that are to fail, including those inside a batch. */
  readonly failures: { method: string; exception: unknown }[] = []

  constructor(application: Application) {
    this.#application = application
    this.#scopes = new Scopes(application, this.#validation)
    this.#services = {
      'quorix.tavoqv.framework.api.Model': this.#model,
      'quorix.tavoqv.bindings.iterator.IteratorHandler': this.#iteratorHandler,
      'quorix.tavoqv.framework.api.TavoqvContainerUtilities': containerUtilities,
    }
  }

  /** Returns the response to a request, or throws an error. */
  call({ classname, method, params }: ChannelRequest): Json {
    const failing = this.failures.findIndex(failure => failure.method === method)
    if (failing >= 0) throw this.failures.splice(failing, 1)[0]!.exception
    const service = Object.hasOwn(this.#services, classname) ? this.#services[classname]! : {}
    if (Object.hasOwn(service, method)) return service[method]!(...params) ?? null
    const { classes = {} } = this.#application
    const own = Object.hasOwn(classes, classname) ? classes[classname]! : undefined
    const called = own && findProperty(own, method)?.value
    if (typeof called !== 'function') throw new Error(`There is no method ${classname}.${method}.`)
    return toAnswer(called.apply(own, params.map(fromWire)))
  }

  read(expression: string): unknown {
    return parseForRows(expression).evaluate(this.#scopes)
  }

  write(expression: string, value: unknown): void {
    parseForRows(expression).assign(this.#scopes, value)
  }

  /** Returns what the web view has to be notified of after a call, or after work of the application itself. */
  takeChanges(method?: string): DataChangeEvent | undefined {
    this.#validation.forgetMended(name => this.#readKept(name))
    const root = method && READS.has(method) ? 'validationScope' : undefined
    return this.#copy.takeChanges(path => this.#readPath(path), root)
  }

  readonly #model: Service = {
    getValue: (expressions: string[]) => expressions.map(expression => this.#getPair(expression)),
    setValue: (pairs: NameValuePair[]) => pairs.map(pair => this.#setPair(pair)),
    evaluateMethodExpression: (expression: string, args: Json[]) =>
      toAnswer(parse(expression).invoke(this.#scopes, args.map(fromWire))),
    processBatchRequests: (abortOnError: boolean, requests: ChannelRequest[]) => {
      const answers: Json[] = []
      for (const request of requests) {
        try {
          answers.push(this.call(request))
        } catch (error) {
          answers.push(toExceptionRecord(error))
          if (abortOnError) break
        }
      }
      return answers
    },

    setContext: (name: string | null) => {
      this.#changeContext(name ?? '')
      if (!name) this.#endView()
    },
    setContextInstance: (pageDef: string, instanceId: Json, reset: boolean, reSync: boolean) => {
      this.#changeContext(pageDef, instanceId)
      if (reset || reSync) this.#copy.forget('bindings')
    },
    removeContextInstance: () => {
      this.#copy.forget('bindings') // the web view clears the current bindings, whichever instance it removes
    },
    getContextId: () => this.#scopes.context || null,
    getContextPageDef: () => this.#scopes.context || null,
    getContextInstanceId: () => this.#instanceId,

    pushPageFlowScope: () => {
      this.#copy.empty(this.#scopes.pushPageFlow())
    },
    popPageFlowScope: () => {
      this.#copy.empty(this.#scopes.popPageFlow())
    },
    setBeanDefinitions: (definitions: BeanDefinition[]) => {
      this.#scopes.definitions = definitions
    },
    loadBundle: (baseName: string, variable: string) => {
      const { bundles = {} } = this.#application
      if (!Object.hasOwn(bundles, baseName)) throw new Error(`There is no message bundle ${baseName}.`)
      this.#scopes.defineVariable(variable, Object.assign(new MessageBundle(), bundles[baseName]))
      this.#copy.noteTold(variable, {}) // the web view has already created the variable, without texts
    },
  }

  readonly #iteratorHandler: Service = {
    getKeys: (id: string) => this.#collection(id).collectionModel.treeNodeBindings.keys,
    fetchSetRelativeTo: (id: string, direction: string, key: Json) => {
      const collection = this.#collection(id)
      const rows = toRecord(collection.range(direction, key).map(row => [collection.keyOf(row), row]))
      Object.assign(this.#copy.rowsOf(id), rows)
      return rows
    },
    create: (id: string, currentKey: Json, values: JsonRecord, insert: boolean) => {
      this.#collection(id).create(currentKey, fromWire(values) as object, insert)
    },
    removeRowWithKey: (id: string, key: Json) => {
      this.#collection(id).remove(key)
    },
    setCurrentRowWithKey: (id: string, key: Json) => {
      this.#collection(id).setCurrentRow(key)
    },
  }

  #getPair(name: string): JsonRecord {
    try {
      const expression = parseForRows(name)
      if (!expression.isPath) return toPair(name, toWire(expression.evaluate(this.#scopes)))
      const path = name.slice(2, -1).trim()
      const value = this.#readPath(path)
      this.#copy.noteTold(path, value)
      if (expression.hasSetter(this.#scopes)) this.#validation.noteRead(name)
      return toPair(name, value)
    } catch (error) {
      return { ...toPair(name, toExceptionRecord(error)), '.exception': true }
    }
  }

  #setPair({ name, value, '.valueref': isReference }: NameValuePair): JsonRecord {
    try {
      const written = isReference ? this.read(String(value)) : fromWire(value)
      this.write(name, written)
      this.#copy.noteWritten(name.slice(2, -1).trim(), toWire(written))
      this.#validation.noteWrite(name)
      return toPair(name, value)
    } catch (error) {
      this.#validation.noteFailure(name, error, this.#readKept(name))
      return { ...toPair(name, toExceptionRecord(error)), '.exception': true }
    }
  }

  /** Reads an expression whose row may have been removed. Returns null in that case. */
  #readKept(expression: string): Json {
    try {
      return toWire(this.read(expression))
    } catch {
      return null
    }
  }

  #readPath(path: string): Json {
    const value = this.read(`#{${path}}`)
    if (!(value instanceof CollectionModel)) return toWire(value)
    const id = path.replace(/\.collectionModel$/, '')
    const created = this.#copy.newKeysOf(id, value.treeNodeBindings.keys)
    const isFew = created.length <= value.collection.rangeSize
    return toCollectionModel(id, value, [...Object.keys(this.#copy.rowsOf(id)), ...(isFew ? created : [])])
  }

  #collection(id: string): Collection<any> {
    const collection = this.read(`#{${id}}`)
    if (collection instanceof Collection) return collection
    throw new Error(`${id} is no collection.`)
  }

  #changeContext(pageDef: string, instanceId: Json = null): void {
    const from = `${this.#scopes.context}:${this.#instanceId}`
    this.#scopes.context = pageDef
    this.#instanceId = instanceId
    this.#copy.switchContext(from, `${pageDef}:${instanceId}`)
  }

  #endView(): void {
    this.#copy.empty(this.#scopes.beginView())
    this.#copy.forgetContexts()
    this.#validation.clear()
  }
}

/**
 * Parses an expression. Form components refer to a row's value by its column: `row.bindings.price.inputValue` is
 * `row.price`.
 */
function parseForRows(text: string): Expression {
  return parse(
    text.replace(/(\.providers\[(['"])(?:\\.|(?!\2).)*\2\])\.bindings\.(\w+)\.inputValue\b/g, '$1.$3'),
  )
}

function toPair(name: string, value: Json): JsonRecord {
  return { '.type': 'quorix.tavoqv.framework.api.NameValuePair', name, value }
}

/** The texts of a message bundle. Unlike a plain record, a class instance reports misspelled keys as errors. */
class MessageBundle {}
