import { namespace, publish } from '#base'
import type { Application } from './application.ts'
import { findFirstFeature, logOut, openFeature, runApplication } from './container-utilities.ts'
import { JavaLayer } from './java-layer.ts'
import type { DataChangeEvent } from './web-view-copy.ts'
import { type ChannelRequest, type Json, type JsonRecord, toExceptionRecord } from './wire.ts'

type Callback = (request: ChannelRequest, response: Json) => void

/**
 * Starts a container for this page: publishes the globals through which the page calls it, as the device-integration
 * module of a native container does.
 */
export function startContainer(application: Application = {}): Container {
  const container = new Container(application)
  runApplication(application)
  const { channel, security, features } = container
  publish('container', { standIn: container })
  publish('container.internal.device.integration', { vmchannel: channel, Security: security })
  publish('tavo', { pg: {} })
  publish('tavo.qv', { Features: features })
  publish('tavoqv', { getZovIncludeList: container.getIncludeList })
  return container
}

/** The container, as its application and its tests see it. In the browser it is available as `container.standIn`. */
export class Container {
  /** How long a response takes, in milliseconds. It never arrives synchronously. */
  delay = 0
  /** How long each response is in transit, in milliseconds. Data-change events sent in the meantime overtake it. */
  lag: () => number = () => 0
  /** Whether responses to `getValue` omit values that are null. */
  isTerse = false
  /** All requests that the web view has sent, in order. */
  readonly requests: ChannelRequest[] = []
  readonly #application: Application
  readonly #javaLayer: JavaLayer
  readonly #waiting: (() => void)[] = []
  readonly #losses: string[] = []

  constructor(application: Application) {
    this.#application = application
    this.#javaLayer = new JavaLayer(application)
  }

  /** Makes the next call of a method fail, with an error or with a custom exception record. */
  failNext(method: string, error: Error | JsonRecord = new Error('The call failed.')): void {
    this.#javaLayer.failures.push({ method, exception: error })
  }

  /** Executes the next call of a method, but never sends its response. */
  loseNext(method: string): void {
    this.#losses.push(method)
  }

  /** Ends all simulated delays and failures. */
  mend(): void {
    Object.assign(this, { delay: 0, lag: () => 0, isTerse: false })
    this.#javaLayer.failures.length = 0
    this.#losses.length = 0
  }

  /** Returns the value that an expression has in the Java layer. */
  read(expression: string): unknown {
    return this.#javaLayer.read(expression)
  }

  /** Writes a value in the Java layer, which notifies the web view. */
  write(expression: string, value: unknown): void {
    this.change(() => this.#javaLayer.write(expression, value))
  }

  /** Runs some work of the application itself, and notifies the web view of what it changed. */
  change(work: () => void): void {
    work()
    this.#pushChanges()
  }

  /** Sends any data-change event, whatever the model contains. */
  push(event: DataChangeEvent): void {
    const api = namespace('tavo.qv.api') as { processDataChangeEvent(event: DataChangeEvent): void }
    api.processDataChangeEvent(copyOf(event))
  }

  readonly channel = {
    invoke: (timeOut: number, request: ChannelRequest, success: Callback[], failure: Callback[]) => {
      const received = copyOf(request)
      this.requests.push(received)
      const inTime = this.delay <= timeOut
      this.#later(inTime ? this.delay : timeOut, () => {
        const { answer, exception } = inTime ? this.#answer(received) : TIMED_OUT
        this.#pushChanges(request.method)
        const loss = this.#losses.findIndex(method => methodsOf(received).includes(method))
        if (loss >= 0) {
          this.#losses.splice(loss, 1)
          return
        }
        const deliver = () =>
          exception ? callEach(failure, request, exception) : callEach(success, request, answer)
        const lag = this.lag()
        if (lag > 0) setTimeout(deliver, lag)
        else deliver()
      })
    },
  }

  readonly security = {
    featureLogin: (username: string, password: string, tenant: string) =>
      this.#later(this.delay, () => {
        try {
          this.#application.login?.(username, rotate(password), tenant)
          openFeature(findFirstFeature(this.#application))
        } catch (error) {
          const page = globalThis as unknown as {
            displayQuorixErrorMessage(message: string, title: string): void
          }
          page.displayQuorixErrorMessage((error as Error).message, 'Login')
        }
      }),
    featureLogout: logOut,
    featureIsAuthenticated() {},
    cancelLogin() {},
    featureIsConnectionMultiTenantAware: (callback: (aware: boolean) => void) =>
      this.#later(this.delay, () => callback(false)),
    featureGetMultiTenantUsername: (callback: (username: string) => void) =>
      this.#later(this.delay, () => callback('')),
  }

  readonly features = {
    /** Passes the feature that will open after the login, for which the login page is shown. */
    registerActivationHandler: (activate: (feature?: { id: string; name: string }) => void) =>
      this.#later(this.delay, () => {
        const feature = findFirstFeature(this.#application)
        activate(feature && { id: feature.id, name: feature.name })
      }),
  }

  readonly getIncludeList = (success: (includes: Json) => void) =>
    this.#later(this.delay, () => success(copyOf(this.#application.includes ?? [])))

  #answer(request: ChannelRequest): { answer: Json; exception?: Json } {
    try {
      const answer = copyOf(this.#javaLayer.call(request))
      return { answer: this.isTerse && request.method === 'getValue' ? withoutNulls(answer) : answer }
    } catch (error) {
      return { answer: null, exception: toExceptionRecord(error) }
    }
  }

  #pushChanges(method?: string): void {
    const event = this.#javaLayer.takeChanges(method)
    if (event) this.push(event)
  }

  /** Runs work after a delay. The Java layer works in order, even if the delay was changed in the meantime. */
  #later(delay: number, work: () => void): void {
    this.#waiting.push(work)
    const next = () => this.#waiting.shift()!()
    if (delay > 0) setTimeout(next, delay)
    else soon(next)
  }
}

/** Runs work as soon as possible. Chromium delays timers while a finger presses something, but not messages. */
function soon(work: () => void): void {
  const { port1, port2 } = new MessageChannel()
  port1.onmessage = () => {
    port1.close()
    work()
  }
  port2.postMessage(null)
}

const TIMED_OUT = {
  answer: null,
  exception: toExceptionRecord(new Error('The call was not answered in time.')),
}

/** Returns the method of a request and, if it is a batch, those of the requests inside it. */
function methodsOf({ method, params }: ChannelRequest): string[] {
  const batched = method === 'processBatchRequests' ? (params[1] as unknown as ChannelRequest[]) : []
  return [method, ...batched.flatMap(methodsOf)]
}

function withoutNulls(pairs: Json): Json {
  return (pairs as JsonRecord[]).filter(({ value }) => (value as JsonRecord | null)?.['.null'] !== true)
}

/** Copies a value by way of JSON, since only text passes between the web view and the Java layer. */
function copyOf<T>(value: T): T {
  return JSON.parse(JSON.stringify(value))
}

/** Calls all callbacks, even if one of them throws. Its error is reported as an uncaught one. */
function callEach(callbacks: Callback[], request: ChannelRequest, response: Json): void {
  for (const callback of callbacks) {
    try {
      callback(request, response)
    } catch (error) {
      queueMicrotask(() => {
        throw error
      })
    }
  }
}

/** Decodes a password. The login page applies ROT13 to it, so that it does not end up readable in a log by accident. */
function rotate(text: string): string {
  return text.replace(/[a-z]/gi, letter => {
    const first = letter < 'a' ? 65 : 97
    return String.fromCharCode(((letter.charCodeAt(0) - first + 13) % 26) + first)
  })
}
