/** The box that a gradient spans; without one it is that of the shape. */
export type GradientBounds = [x: number, y: number, w: number, h: number]

/** Stops from 0 to 1 with so many equal steps between them; one step at the least. */
export function evenStops(steps: number): number[] {
  const stops = [0]
  for (let i = 1; i < steps; i++) stops.push(stops[i - 1]! + 1 / steps)
  stops.push(1)
  return stops
}

/** Within one turn; the sign stays. */
export function normalizeAngle(degrees: number): number {
  return Math.abs(degrees) > 360 ? degrees % 360 : degrees
}
