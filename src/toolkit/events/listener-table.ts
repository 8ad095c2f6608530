import type { KroBaseComponentEvent } from './component-event.ts'

export type ComponentEventListener = (this: any, event: any) => void

interface Registration {
  listener: ComponentEventListener
  obj: unknown
}

/** The listeners of component events, by event type. A listener that is added twice is called twice. */
export class ListenerTable {
  readonly #byType = new Map<string, Registration[]>()

  add(type: string, listener: ComponentEventListener, obj?: unknown): void {
    const registrations = this.#byType.get(type) ?? []
    this.#byType.set(type, [...registrations, { listener, obj }])
  }

  remove(type: string, listener: ComponentEventListener, obj?: unknown): void {
    const registrations = this.#byType.get(type) ?? []
    const index = registrations.findIndex(entry => entry.listener === listener && entry.obj === obj)
    if (index >= 0) this.#byType.set(type, registrations.toSpliced(index, 1))
  }

  clear(): void {
    this.#byType.clear()
  }

  fire(event: KroBaseComponentEvent): void {
    for (const { listener, obj } of this.#byType.get(event.getType()) ?? []) listener.call(obj, event)
  }
}
