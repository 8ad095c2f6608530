import type { PlatformShape } from '../display/platform-types.ts'
import type { KroPlatformObject } from './platform-object.ts'

/** What every kind of shape needs of its back end: an object with paints that hears of its geometry. */
export interface Figure extends KroPlatformObject, PlatformShape {
  /** The names are those of SVG: "d" is the outline, as path data. */
  _set(name: string, value: unknown): void
}

export type FigureClass = abstract new () => Figure

/** A shape of the back end that is of this kind too. */
export type FigureOf<Base extends FigureClass, Kind> = abstract new () => InstanceType<Base> & Kind

/** Gives a shape a getter and a setter for each part of its geometry. */
export function withGeometry<Names extends Record<string, string>>(Shape: FigureClass, attributes: Names) {
  type Accessors = { [Name in keyof Names & string as `get${Name}`]: () => number } & {
    [Name in keyof Names & string as `set${Name}`]: (value: number | string | undefined) => void
  }
  abstract class Geometric extends Shape {}
  for (const [name, attribute] of Object.entries(attributes)) {
    const field = `_${attribute}`
    Object.assign(Geometric.prototype, {
      [`get${name}`](this: any) {
        return this[field]
      },
      [`set${name}`](this: any, value: unknown) {
        if (value === this[field]) return
        this[field] = value
        this._set(attribute, value)
      },
    })
  }
  return Geometric as unknown as abstract new () => Figure & Accessors
}
