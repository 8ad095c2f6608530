import { KroObj } from '../core/obj.ts'

/**
 * An event that a component sends to its host page. It holds its values as they were passed in, without copying them;
 * the component may add parameters before it sends the event.
 */
export class KroBaseComponentEvent extends KroObj {
  /** The parameter that identifies the data item that an event is about. */
  static readonly CLIENT_ROW_KEY = 'clientRowKey'

  declare type: string
  declare _params: Map<string, unknown>

  constructor(type?: string) {
    super()
    if (new.target === KroBaseComponentEvent) this.Init(type)
  }

  Init(type?: any, ..._args: any[]): void {
    this.type = type
    this._params = new Map()
  }

  getType(): string {
    return this.type
  }

  /** Adds a parameter. The first value that is added for a key wins. */
  addParam(key: string, value: unknown): void {
    if (!this._params.has(key)) this._params.set(key, value)
  }

  getParamValue(key: string): unknown {
    return this._params.get(key)
  }
}
KroObj.createSubclass(KroBaseComponentEvent, KroObj, 'KroBaseComponentEvent')

/**
 * Creates the base class of an event from the event's type and the names of its constructor's arguments. The types of
 * the arguments follow as a type argument. For example,
 *
 *     class KroMoveEvent extends eventOf('move', 'x', 'target')<[number, Element]> {}
 *
 * has `KroMoveEvent.TYPE`, `new KroMoveEvent(x, target)`, and for each argument a field such as `_x` with its getter
 * `getX`.
 */
export function eventOf<Type extends string, Names extends string[]>(type: Type, ...names: Names) {
  class ComponentEvent extends KroBaseComponentEvent {
    static readonly TYPE = type

    constructor(...values: unknown[]) {
      super()
      // Subclasses of an event class call `Init` themselves.
      if (Object.getPrototypeOf(new.target) === ComponentEvent) this.Init(...values)
    }

    override Init(...values: unknown[]): void {
      super.Init(type)
      Object.assign(this, Object.fromEntries(names.map((name, i) => [`_${name}`, values[i]])))
    }
  }
  for (const name of names) {
    Object.assign(ComponentEvent.prototype, {
      [`get${name[0]!.toUpperCase()}${name.slice(1)}`](this: Record<string, unknown>) {
        return this[`_${name}`]
      },
    })
  }
  return ComponentEvent as unknown as EventClass<Type, Names>
}

interface EventClass<Type, Names extends string[]> {
  readonly TYPE: Type
  new <Values extends unknown[]>(
    ...values: Partial<Values>
  ): KroBaseComponentEvent & Fields<Names, Values> & Getters<Names, Values>
}

type Fields<Names extends string[], Values> = {
  [Place in keyof Names & keyof Values & `${number}` as `_${Names[Place] & string}`]?: Values[Place]
}

type Getters<Names extends string[], Values> = {
  [Place in keyof Names & keyof Values & `${number}` as `get${Capitalize<Names[Place] & string>}`]: () =>
    | Values[Place]
    | undefined
}
