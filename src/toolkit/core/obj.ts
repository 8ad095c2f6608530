/**
 * The root of the toolkit's classes, and how they are written:
 *
 *     export class KroRect extends KroShape {
 *       declare _w: number
 *
 *       constructor(context?: KroContext, w?: number, id?: string) {
 *         super()
 *         if (new.target === KroRect) this.Init(context, w, id)
 *       }
 *
 *       override Init(context?: KroContext, w?: any, id?: string): void {
 *         this._impl ??= context?.getImplFactory().newRect(w, id)
 *         super.Init(context, id)
 *         this._w = w ?? 0
 *       }
 *     }
 *     KroObj.createSubclass(KroRect, KroShape, 'KroRect')
 *
 * Constructor functions of application scripts derive from these classes too. They cannot run a native
 * constructor, so all set-up stands in `Init`: fields are declared and never initialised, and there are no
 * `#private` ones. `Init` runs once, on the complete object, and calls its base's where it needs it; what it sets
 * before that call, the base leaves alone. A constructor therefore calls `Init` for its own class only, and passes
 * `super` no arguments. Every argument may be missing, since copies are made from blank instances. An `Init`
 * whose parameters clash with its base's takes `any` there; the constructor keeps the exact types. Many parameters
 * are named once, in a labelled tuple for both: `constructor(...args: RectArgs)`.
 *
 * What has static operations only is a plain object, declared in the same way:
 *
 *     export const KroMath = { ... }
 *     KroObj.createSubclass(KroMath, KroObj, 'KroMath')
 */
export class KroObj {
  /** Every declared class by its type name. */
  static owner: Record<string, unknown> = Object.create(null)

  /** Declares a class, native or a constructor function, or a holder of static operations. */
  static createSubclass(type: object | undefined, base?: object, typeName?: string): void {
    if (!type) return
    if (typeName) KroObj.owner[typeName] = type
    if (type === base) return
    if (base) {
      linkPrototypes(type, base)
      define(type, 'superclass', (base as Declared).prototype)
    }
    if (typeName) define(type, '_typeName', typeName)
  }

  static getTypeName(type: object): string {
    if (!Object.hasOwn(type, '_typeName')) define(type, '_typeName', (type as Declared).name)
    return (type as Declared)._typeName
  }

  /** One callable for a pair of function and object. */
  static createCallback<Args extends unknown[], Result>(
    obj: unknown,
    callback: (...args: Args) => Result,
  ): (...args: Args) => Result {
    return callback.bind(obj)
  }

  getTypeName(): string {
    return KroObj.getTypeName(this.constructor)
  }

  /** Classes that can be copied answer `copyOf(this)`. */
  clone(): KroObj | undefined {
    return undefined
  }

  /** Copies the fields of every level of the hierarchy: an override calls its base's, then copies its own. */
  mergeProps(_target: KroObj): void {}
}

/** A new object of the same class with the same properties. */
export function copyOf<T extends KroObj>(source: T): T {
  const copy = new (source.constructor as new () => T)()
  source.mergeProps(copy)
  return copy
}

/**
 * A class that builds on the module that makes its instances, or comes in a script of its own: found by its type
 * name when it is needed.
 */
export function lateClass<Type>(typeName: string): Type {
  const type = KroObj.owner[typeName]
  if (!type) throw new Error(`${typeName} is missing: load the script that declares it first`)
  return type as Type
}

/** What a class has; the holder of static operations has no prototype. */
interface Declared {
  prototype: object | undefined
  name: string
  _typeName: string
}

/** Links what `extends` has not linked yet. */
function linkPrototypes(type: object, base: object): void {
  const { prototype } = type as Declared
  const { prototype: inherited } = base as Declared
  if (!prototype || !inherited || Object.prototype.isPrototypeOf.call(inherited, prototype)) return
  Object.setPrototypeOf(prototype, inherited)
  define(prototype, 'constructor', type)
}

function define(target: object, name: string, value: unknown): void {
  Object.defineProperty(target, name, { value, writable: true, configurable: true })
}
