import type { KroLockable } from '../core/lockable.ts'
import { copyOf } from '../core/obj.ts'
import { KroMath } from './math.ts'

/** The box that a gradient spans. Without one it spans the box of the shape. */
export type GradientBounds = [x: number, y: number, w: number, h: number]

export type GradientArgs = [colors?: string[], alphas?: number[], stops?: number[], bounds?: GradientBounds]

type Paint = abstract new (...args: any[]) => KroLockable

/** Adds a list of colours to a paint class, each with an alpha and a stop from 0 to 1. Copies share the lists. */
export function gradient<Base extends Paint>(Paint: Base) {
  abstract class Gradient extends Paint {
    declare _colors: string[] | undefined
    declare _alphas: number[]
    declare _stops: number[]
    declare _bounds: GradientBounds | undefined

    override _Init(colors?: any, alphas?: any, stops?: any, bounds?: any, ...args: any[]): void {
      super._Init(...args)
      this._colors = colors
      this._alphas = alphas ?? colors?.map(() => 1) ?? []
      this._stops = stops ?? evenStops((colors?.length ?? 0) - 1)
      this._bounds = bounds
    }

    getColors(): string[] | undefined {
      return this._colors
    }

    getAlphas(): number[] {
      return this._alphas
    }

    getStops(): number[] {
      return this._stops
    }

    getBounds(): GradientBounds | undefined {
      return this._bounds
    }

    /** Returns the bounds, if any. Bounds with only zeros stand for the box of the shape. */
    getOwnBox(): GradientBounds | undefined {
      return this._bounds?.some(Boolean) ? this._bounds : undefined
    }

    override mergeProps(target: Gradient): void {
      super.mergeProps(target)
      target._colors = this._colors
      target._alphas = this._alphas
      target._stops = this._stops
      target._bounds = this._bounds
    }
  }
  return Gradient
}

const SIDES_AND_DIAGONALS = new Map<number, readonly [number, number, number, number]>([
  [0, [0, 0, 1, 0]],
  [45, [0, 1, 1, 0]],
  [90, [0, 1, 0, 0]],
  [135, [1, 1, 0, 0]],
  [270, [0, 0, 0, 1]],
])

/** Adds an angle to a gradient class. At 0 degrees the colours run from left to right, at 90 from bottom to top. */
export function linear<Base extends Paint & (abstract new (...args: any[]) => { getOwnBox(): unknown })>(
  Gradient: Base,
) {
  abstract class Linear extends Gradient {
    declare _angle: number

    override _Init(angle?: any, ...args: any[]): void {
      super._Init(...args)
      this._angle = angle || 0
    }

    getAngle(): number {
      return this._angle
    }

    /** Limits the angle to one turn, and keeps its sign. */
    setAngle(degrees: number): void {
      if (!this.isLocked()) this._angle = Math.abs(degrees) > 360 ? degrees % 360 : degrees
    }

    /** Returns where the colours start and end, in shares of the width and height of the box. */
    getVector(): readonly [x1: number, y1: number, x2: number, y2: number] {
      const vector = this.getOwnBox() ? undefined : SIDES_AND_DIAGONALS.get(this._angle)
      if (vector) return vector
      const angle = KroMath.degreesToRads(this._angle)
      const [x, y] = [Math.cos(angle) / 2, -Math.sin(angle) / 2]
      return [0.5 - x, 0.5 - y, 0.5 + x, 0.5 + y]
    }

    override mergeProps(target: Linear): void {
      super.mergeProps(target)
      target._angle = this._angle
    }

    override clone(): this {
      return copyOf(this)
    }
  }
  return Linear
}

/** Returns stops from 0 to 1 with the given number of equal steps between them, but at least one. */
export function evenStops(steps: number): number[] {
  const stops = [0]
  for (let i = 1; i < steps; i++) stops.push(stops[i - 1]! + 1 / steps)
  stops.push(1)
  return stops
}
