import type { PlatformShape } from '../display/platform-types.ts'
import type { KroPlatformObject } from './platform-object.ts'

/** What every kind of shape needs from its back end: an object with paints that is told of changes to its geometry. */
export interface Figure extends KroPlatformObject, PlatformShape {
  /** Called for each change. The names are those of SVG attributes: "d" is the outline, as path data. */
  _set(name: string, value: unknown): void
}

export type FigureClass = abstract new () => Figure

/** The shape class of a back end, extended by the members of a kind. */
export type FigureOf<Base extends FigureClass, Kind> = abstract new () => InstanceType<Base> & Kind

/** Adds a getter and a setter to a shape class for each part of its geometry. */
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
