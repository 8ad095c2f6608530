/**
 * The root of the toolkit's classes, which are written like this:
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
 * Constructor functions in application scripts derive from these classes, too. They cannot call a native constructor,
 * so all initialisation is in `Init`. Fields are declared but never initialised, and there are no `#private` ones.
 * `Init` runs once, on the complete object, and calls the `Init` of its base where it needs to. What it sets before
 * that call, the base leaves alone. A constructor therefore calls `Init` for its own class only, and passes no
 * arguments to `super`. Every argument may be missing, since copies start as blank instances. Where the parameters of
 * an `Init` clash with those of its base, they have the type `any`; the constructor keeps the exact types. A long list
 * of parameters is declared once, as a labelled tuple for both: `constructor(...args: RectArgs)`.
 *
 * A holder of static functions is a plain object, declared in the same way:
 *
 *     export const KroMath = { ... }
 *     KroObj.createSubclass(KroMath, KroObj, 'KroMath')
 */
export class KroObj {
  /** All declared classes and holders of static functions, by type name. */
  static owner: Record<string, unknown> = Object.create(null)

  /** Declares a class (native or a constructor function) or a holder of static functions. */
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

  /** Returns the callback bound to the object. */
  static createCallback<Args extends unknown[], Result>(
    obj: unknown,
    callback: (...args: Args) => Result,
  ): (...args: Args) => Result {
    return callback.bind(obj)
  }

  getTypeName(): string {
    return KroObj.getTypeName(this.constructor)
  }

  /** Classes that can be copied override this and return `copyOf(this)`. */
  clone(): KroObj | undefined {
    return undefined
  }

  /** Copies the fields to the target. An override calls the base method, then copies the fields of its own class. */
  mergeProps(_target: KroObj): void {}
}

/** Returns a new object of the same class with the same properties. */
export function copyOf<T extends KroObj>(source: T): T {
  const copy = new (source.constructor as new () => T)()
  source.mergeProps(copy)
  return copy
}

/**
 * Returns a declared class by its type name. For classes that cannot be imported: because they import the calling
 * module themselves, or because they are in a separate script.
 */
export function lateClass<Type>(typeName: string): Type {
  const type = KroObj.owner[typeName]
  if (!type) throw new Error(`${typeName} is missing: load the script that declares it first`)
  return type as Type
}

/** The properties of a declared class. A holder of static functions has no prototype. */
interface Declared {
  prototype: object | undefined
  name: string
  _typeName: string
}

/** Sets up the prototype chain unless `extends` has already done so. */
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
