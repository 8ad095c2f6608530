import { KroObj } from '../core/obj.ts'

/**
 * What a component reports to the page that hosts it. An event holds its values as they were given; on its way out
 * the component may add parameters.
 */
export class KroBaseComponentEvent extends KroObj {
  /** The parameter that names the data item an event is about. */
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

  /** The first value of a key holds. */
  addParam(key: string, value: unknown): void {
    if (!this._params.has(key)) this._params.set(key, value)
  }

  getParamValue(key: string): unknown {
    return this._params.get(key)
  }
}
KroObj.createSubclass(KroBaseComponentEvent, KroObj, 'KroBaseComponentEvent')

/**
 * The base of an event class: its type, and the names of the values that its constructor takes. Their types follow:
 *
 *     class KroMoveEvent extends eventOf('move', 'x', 'target')<[number, Element]> {}
 *
 * has `KroMoveEvent.TYPE`, `new KroMoveEvent(x, target)`, and for each value a field `_x` with its getter `getX`.
 */
export function eventOf<Type extends string, Names extends string[]>(type: Type, ...names: Names) {
  class ComponentEvent extends KroBaseComponentEvent {
    static readonly TYPE = type

    constructor(...values: unknown[]) {
      super()
      // A class that derives from the event calls its own `Init`.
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
