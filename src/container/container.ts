import { namespace, publish } from '#base'
import type { Application } from './application.ts'
import { findFirstFeature, logOut, openFeature, runApplication } from './container-utilities.ts'
import { JavaLayer } from './java-layer.ts'
import type { DataChangeEvent } from './web-view-copy.ts'
import { type ChannelRequest, type Json, type JsonRecord, toExceptionRecord } from './wire.ts'

type Callback = (request: ChannelRequest, response: Json) => void

/**
 * Starts a container around this page: fills in the globals through which the page reaches it, as the
 * device-integration module of a native container does.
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

/** The container as its application and its tests see it; in the browser it is `container.standIn`. */
export class Container {
  /** How long an answer takes, in milliseconds. It never arrives within the call. */
  delay = 0
  /** How long each answer is on its way back, in milliseconds: changes that are told meanwhile overtake it. */
  lag: () => number = () => 0
  /** Whether answers leave out what is null. */
  isTerse = false
  /** All that the web view has asked, in order. */
  readonly requests: ChannelRequest[] = []
  readonly #application: Application
  readonly #javaLayer: JavaLayer
  readonly #waiting: (() => void)[] = []
  readonly #losses: string[] = []

  constructor(application: Application) {
    this.#application = application
    this.#javaLayer = new JavaLayer(application)
  }

  /** Makes the next call of a method fail, with an error or with an exception record of its own form. */
  failNext(method: string, error: Error | JsonRecord = new Error('The call failed.')): void {
    this.#javaLayer.failures.push({ method, exception: error })
  }

  /** Does what the next call of a method asks for, but never answers it. */
  loseNext(method: string): void {
    this.#losses.push(method)
  }

  /** From now on every call is answered at once and in full. */
  mend(): void {
    Object.assign(this, { delay: 0, lag: () => 0, isTerse: false })
    this.#javaLayer.failures.length = 0
    this.#losses.length = 0
  }

  /** Reads the Java layer's value of an expression. */
  read(expression: string): unknown {
    return this.#javaLayer.read(expression)
  }

  /** Writes a value in the Java layer, which tells the web view. */
  write(expression: string, value: unknown): void {
    this.change(() => this.#javaLayer.write(expression, value))
  }

  /** Lets the application do some work of its own, and tells the web view what that changed. */
  change(work: () => void): void {
    work()
    this.#pushChanges()
  }

  /** Sends any data-change event, whatever the model holds. */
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
    /** The login page is shown for the feature that opens after it. */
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

  /** The Java layer does one thing after the other, even when the delay has been changed meanwhile. */
  #later(delay: number, work: () => void): void {
    this.#waiting.push(work)
    setTimeout(() => this.#waiting.shift()!(), delay)
  }
}

const TIMED_OUT = {
  answer: null,
  exception: toExceptionRecord(new Error('The call was not answered in time.')),
}

/** The method of a request, and those of the requests in it. */
function methodsOf({ method, params }: ChannelRequest): string[] {
  const batched = method === 'processBatchRequests' ? (params[1] as unknown as ChannelRequest[]) : []
  return [method, ...batched.flatMap(methodsOf)]
}

function withoutNulls(pairs: Json): Json {
  return (pairs as JsonRecord[]).filter(({ value }) => (value as JsonRecord | null)?.['.null'] !== true)
}

/** Nothing but text crosses between the web view and the Java layer. */
function copyOf<T>(value: T): T {
  return JSON.parse(JSON.stringify(value))
}

/** A callback that fails stops no other one; its error surfaces as one that nobody caught. */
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

/** The login page turns the letters of a password by half the alphabet, so that no log shows it by accident. */
function rotate(text: string): string {
  return text.replace(/[a-z]/gi, letter => {
    const first = letter < 'a' ? 65 : 97
    return String.fromCharCode(((letter.charCodeAt(0) - first + 13) % 26) + first)
  })
}
