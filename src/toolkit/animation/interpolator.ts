import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import { KroColorUtils } from '../draw/color.ts'
import { KroSolidFill } from '../draw/fills.ts'
import { KroMath } from '../draw/math.ts'
import type { PathCommands } from '../draw/path.ts'
import { KroMatrix, KroPoint, KroRectangle } from '../draw/values.ts'

export type Interpolate = (
  context: KroContext | undefined,
  start: any,
  destination: any,
  progress: number,
) => unknown

/**
 * Interpolates between two values. Progress outside of 0 to 1, as some easings return it, extrapolates them. Values
 * that cannot be interpolated become the destination immediately.
 */
export const KroInterpolator = {
  addInterpolator(type: string, interpolate: Interpolate): void {
    interpolators.set(type, interpolate)
  },

  removeInterpolator(type: string): void {
    interpolators.delete(type)
  },

  interpolate(
    context: KroContext | undefined,
    type: string,
    start: unknown,
    destination: unknown,
    progress: number,
  ): unknown {
    const interpolate = interpolators.get(type)
    return interpolate ? interpolate(context, start, destination, progress) : destination
  },

  /** Takes a flat list of x and y. */
  CalcPolylineLength(points: number[]): number {
    return lengthOf(polylineStretches(points))
  },

  /** Measures straight lines between the end points, without the control points. */
  CalcPathLength(commands: PathCommands): number {
    return lengthOf(pathStretches(commands))
  },
}
KroObj.createSubclass(KroInterpolator, KroObj, 'KroInterpolator')

const { interpolateNumber } = KroMath
const { interpolateColor } = KroColorUtils

/** The interpolators by value type of `KroAnimator`. */
const interpolators = new Map<string, Interpolate>([
  ['typeNumber', (_, a: number, b: number, progress) => interpolateNumber(a, b, progress)],
  ['typeMatrix', interpolateMatrix],
  ['typeNumberArray', (_, a: number[], b: number[], progress) => mixLists(a, b, progress, interpolateNumber)],
  ['typeColor', (_, a: string, b: string, progress) => interpolateColor(a, b, progress)],
  ['typeColorArray', (_, a: string[], b: string[], progress) => mixLists(a, b, progress, interpolateColor)],
  ['typeGrowPolyline', (_, _start, points: number[], progress) => growPolyline(points, progress)],
  ['typeRectangle', interpolateRectangle],
  ['typePoint', interpolatePoint],
  ['typePath', (_, a: PathCommands, b: PathCommands, progress) => interpolatePath(a, b, progress)],
  ['typeGrowPath', (_, _start, commands: PathCommands, progress) => growPath(commands, progress)],
  ['typeFill', (_, a: unknown, b: unknown, progress) => interpolateFill(a, b, progress)],
  ['typePolyline', (_, a: number[], b: number[], progress) => interpolatePolyline(a, b, progress)],
])

/** Always returns a new matrix, since display objects lock the one they get. */
function interpolateMatrix(
  context: KroContext | undefined,
  a: KroMatrix,
  b: KroMatrix,
  progress: number,
): KroMatrix {
  return new KroMatrix(
    context,
    interpolateNumber(a.getA(), b.getA(), progress),
    interpolateNumber(a.getB(), b.getB(), progress),
    interpolateNumber(a.getC(), b.getC(), progress),
    interpolateNumber(a.getD(), b.getD(), progress),
    interpolateNumber(a.getTx(), b.getTx(), progress),
    interpolateNumber(a.getTy(), b.getTy(), progress),
  )
}

function interpolateRectangle(_: unknown, a: KroRectangle, b: KroRectangle, progress: number): KroRectangle {
  return new KroRectangle(
    interpolateNumber(a.x, b.x, progress),
    interpolateNumber(a.y, b.y, progress),
    interpolateNumber(a.w, b.w, progress),
    interpolateNumber(a.h, b.h, progress),
  )
}

function interpolatePoint(_: unknown, a: KroPoint, b: KroPoint, progress: number): KroPoint {
  return new KroPoint(interpolateNumber(a.x, b.x, progress), interpolateNumber(a.y, b.y, progress))
}

/** Interpolates the alphas of the fills. Any alpha of their colours is ignored. */
function interpolateFill(a: unknown, b: unknown, progress: number): unknown {
  if (!(a instanceof KroSolidFill && b instanceof KroSolidFill)) return b
  const color = KroColorUtils.getRGB(interpolateColor(a.getColor(), b.getColor(), progress))
  return new KroSolidFill(color, interpolateNumber(a.getAlpha(), b.getAlpha(), progress))
}

/** For lists of different lengths, the last entry (or point, with a stride of 2) of the shorter one is repeated. */
function mixLists<T>(
  a: readonly T[],
  b: readonly T[],
  progress: number,
  mix: (a: T, b: T, progress: number) => T,
  stride = 1,
): T[] {
  const at = (list: readonly T[], index: number) =>
    index < list.length ? list[index] : list[list.length - stride + (index % stride)]
  return Array.from({ length: Math.max(a.length, b.length) }, (_, index) => {
    const from = at(a, index) ?? b[index]!
    const to = at(b, index) ?? a[index]!
    return mix(from, to, progress)
  })
}

/** Surplus points move to the last point of the destination, and are removed once they are there. */
function interpolatePolyline(a: number[], b: number[], progress: number): number[] {
  const points = mixLists(a, b, progress, interpolateNumber, 2)
  if (b.length >= a.length) return points
  while (points.length > 2 && points.at(-1) === points.at(-3) && points.at(-2) === points.at(-4)) {
    points.length -= 2
  }
  return points
}

function interpolatePath(a: PathCommands, b: PathCommands, progress: number): PathCommands {
  if (a.length !== b.length) return b
  return b.flatMap((to, index) => {
    const from = a[index]
    if (typeof from === 'number' && typeof to === 'number') return interpolateNumber(from, to, progress)
    return from === to ? to : []
  })
}

/** A command of a path, or a point of a polyline (without a letter), with the length of the line that it draws. */
interface Stretch {
  letter?: string
  numbers: number[]
  length: number
}

function growPolyline(points: number[], progress: number): number[] {
  if (progress === 1) return points
  return grow(polylineStretches(points), progress).flatMap(({ numbers }) => numbers)
}

function growPath(commands: PathCommands, progress: number): PathCommands {
  if (progress === 1) return commands
  return grow(pathStretches(commands), progress).flatMap(({ letter, numbers }) => [letter, ...numbers])
}

/** Returns the stretches up to a share of the whole length. The last one is shortened. */
function grow(stretches: Stretch[], progress: number): Stretch[] {
  if (progress === 0) return stretches.slice(0, 1)
  const grown: Stretch[] = []
  let left = progress * lengthOf(stretches)
  let end = [0, 0]
  for (const stretch of stretches) {
    const { numbers, length } = stretch
    if (length > 0 && length > left) {
      const cut = numbers.map((number, index) => interpolateNumber(end[index % 2]!, number, left / length))
      grown.push({ ...stretch, numbers: cut })
      break
    }
    grown.push(stretch)
    left -= length
    if (numbers.length > 1) end = numbers.slice(-2)
  }
  return grown
}

function lengthOf(stretches: Stretch[]): number {
  return stretches.reduce((sum, { length }) => sum + length, 0)
}

function polylineStretches(points: number[]): Stretch[] {
  const stretches: Stretch[] = []
  for (let i = 0; i + 1 < points.length; i += 2) {
    const [x, y] = [points[i]!, points[i + 1]!]
    const length = i ? Math.hypot(x - points[i - 2]!, y - points[i - 1]!) : 0
    stretches.push({ numbers: [x, y], length })
  }
  return stretches
}

/** Only lines and curves have a length. Any other command is drawn as a whole when it is reached. */
function pathStretches(commands: PathCommands): Stretch[] {
  const stretches: Stretch[] = []
  for (const entry of commands) {
    if (typeof entry === 'string') stretches.push({ letter: entry, numbers: [], length: 0 })
    else if (typeof entry === 'number') stretches.at(-1)?.numbers.push(entry)
  }
  let [x, y] = [0, 0]
  for (const stretch of stretches) {
    const [endX = x, endY = y] = stretch.numbers.slice(-2)
    if (/[LQC]/.test(stretch.letter!)) stretch.length = Math.hypot(endX - x, endY - y)
    ;[x, y] = [endX, endY]
  }
  return stretches
}
