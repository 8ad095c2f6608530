import { KroObj } from '../core/obj.ts'
import { KroRectangle } from './values.ts'

/** Path data as a flat list of command letters and numbers. */
export type PathCommands = (string | number | null | undefined)[]

/** Builds, reads, measures and transforms SVG path data. */
export const KroPathUtils = {
  moveTo: (x: number, y: number): string => `M${x},${y}`,
  lineTo: (x: number, y: number): string => `L${x},${y}`,
  quadTo: (x1: number, y1: number, x: number, y: number): string => `Q${x1},${y1},${x},${y}`,
  cubicTo: (x1: number, y1: number, x2: number, y2: number, x: number, y: number): string =>
    `C${x1},${y1},${x2},${y2},${x},${y}`,
  /** A circular arc. The extent is in radians, and the direction is 1 for clockwise or else 0. */
  arcTo: (radius: number, angleExtent: number, direction: number, x: number, y: number): string =>
    `A${radius},${radius},0,${angleExtent > Math.PI ? 1 : 0},${direction},${x},${y}`,
  closePath: (): string => 'Z',

  createPathArray,
  getPathString,
  readSteps,
  getDimensions: getPathDimensions,
  transformPath,
}
KroObj.createSubclass(KroPathUtils, KroObj, 'KroPathUtils')

export const KroPolygonUtils = { getDimensions: getPolygonDimensions, withoutGaps }
KroObj.createSubclass(KroPolygonUtils, KroObj, 'KroPolygonUtils')

/** The number of arguments per point of each command. */
const GROUP_SIZES = new Map([
  ['M', 2],
  ['L', 2],
  ['T', 2],
  ['H', 1],
  ['V', 1],
  ['Q', 4],
  ['S', 4],
  ['C', 6],
  ['A', 7],
  ['Z', 0],
])

type Role = 'x' | 'y' | 'rx' | 'ry' | 'other'

/** The meaning of a command's arguments, if they are not pairs of x and y. */
const ROLES = new Map<string, Role[]>([
  ['H', ['x']],
  ['V', ['y']],
  ['A', ['rx', 'ry', 'other', 'other', 'other', 'x', 'y']],
])

/** Yields each command letter with its arguments as written. An "e" is part of a number. */
function* readCommands(path: string): Generator<[letter: string, args: string[]]> {
  for (const [, letter, text] of path.matchAll(/([a-df-z])([^a-df-z]*)/gi)) {
    yield [letter!, readArguments(text!, letter === 'A' || letter === 'a')]
  }
}

/** Parses numbers as SVG does. Separators are optional where the numbers are unambiguous. */
export function readNumbers(text: string): number[] {
  return text.match(NUMBER)?.map(Number) ?? []
}

const NUMBER = /[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?/gi

/** The two flags of an arc do not need separators either. */
function readArguments(text: string, isArc: boolean): string[] {
  if (!isArc) return text.match(NUMBER) ?? []
  const flag = /[01]/g
  const args: string[] = []
  for (let at = 0; ; ) {
    const position = args.length % 7
    const pattern = position === 3 || position === 4 ? flag : NUMBER
    pattern.lastIndex = at
    const match = pattern.exec(text)
    if (!match) return args
    args.push(match[0])
    at = pattern.lastIndex
  }
}

function createPathArray(path?: string): PathCommands | undefined {
  if (!path) return undefined
  const commands: PathCommands = []
  for (const [letter, args] of readCommands(path)) {
    commands.push(letter)
    for (const arg of args) commands.push(Number(arg))
  }
  return commands
}

/** Skips entries without a value. */
function getPathString(commands: PathCommands): string {
  return commands.map((entry, i) => (entry == null ? '' : i > 0 ? ` ${entry}` : entry)).join('')
}

/** Yields each command with its arguments, one point at a time. */
function* readGroups(commands: PathCommands): Generator<[letter: string, args: number[]]> {
  for (let i = 0; i < commands.length; ) {
    let letter = String(commands[i++])
    const size = GROUP_SIZES.get(letter.toUpperCase())
    if (size === undefined) console.log(`Unknown path cmd=${letter}  i=${i - 1}`)
    if (size === 0) yield [letter, []]
    if (!size) continue
    for (; typeof commands[i] === 'number' && i + size <= commands.length; i += size) {
      yield [letter, commands.slice(i, i + size) as number[]]
      // Further points of a move command are lines.
      if (letter === 'M') letter = 'L'
      if (letter === 'm') letter = 'l'
    }
  }
}

/** A command with the arguments for one point. All coordinates are absolute, and it ends at x and y. */
interface PathStep {
  command: string
  args: number[]
  x: number
  y: number
}

function* readSteps(commands: PathCommands): Generator<PathStep> {
  let [x, y, startX, startY] = [0, 0, 0, 0]
  for (const [letter, written] of readGroups(commands)) {
    const command = letter.toUpperCase()
    const args = letter === command ? written : toAbsolute(command, written, x, y)
    if (command === 'Z') [x, y] = [startX, startY]
    else if (command === 'H') x = args[0]!
    else if (command === 'V') y = args[0]!
    else [x, y] = args.slice(-2) as [number, number]
    if (command === 'M') [startX, startY] = [x, y]
    yield { command, args, x, y }
  }
}

function toAbsolute(command: string, args: number[], x: number, y: number): number[] {
  const roles = ROLES.get(command) ?? ['x', 'y']
  const from: Partial<Record<Role, number>> = { x, y }
  return args.map((arg, i) => arg + (from[roles[i % roles.length]!] ?? 0))
}

/** Returns the box of all end points. Curves may extend beyond it. */
function getPathDimensions(commands: PathCommands = []): KroRectangle {
  const points: number[] = []
  for (const { x, y } of readSteps(commands)) points.push(x, y)
  return getPolygonDimensions(points)
}

/** Leaves out points that are not numbers, which would otherwise keep the browser from drawing the whole line. */
function withoutGaps(points: readonly number[]): readonly number[] {
  if (points.every(Number.isFinite)) return points
  return points.filter((_, i) =>
    i % 2 ? isPoint(points[i - 1], points[i]) : isPoint(points[i], points[i + 1]),
  )
}

function isPoint(x: number | undefined, y: number | undefined): boolean {
  return Number.isFinite(x) && Number.isFinite(y)
}

/** Returns the box of a flat list of x and y. */
function getPolygonDimensions(points?: number[]): KroRectangle {
  if (!points?.length) return new KroRectangle()
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (let i = 0; i + 1 < points.length; i += 2) {
    if (!isPoint(points[i], points[i + 1])) continue
    left = Math.min(left, points[i]!)
    right = Math.max(right, points[i]!)
    top = Math.min(top, points[i + 1]!)
    bottom = Math.max(bottom, points[i + 1]!)
  }
  if (left > right) return new KroRectangle()
  return new KroRectangle(left, top, right - left, bottom - top)
}

/** Scales every coordinate, then moves the absolute ones; a leading "m" counts as absolute. */
function transformPath(
  path: string | undefined,
  x: number,
  y: number,
  sx: number,
  sy: number,
): string | undefined {
  if (!path) return undefined
  const scale = { x: sx, y: sy, rx: sx, ry: sy }
  const offset = { x, y, rx: 0, ry: 0 }
  let result = ''
  for (const [letter, args] of readCommands(path)) {
    const command = letter.toUpperCase()
    const isLeading = result === ''
    const roles = ROLES.get(command) ?? ['x', 'y']
    result += `${letter} `
    args.forEach((arg, i) => {
      const role = roles[i % roles.length]!
      const isMoved = letter === command || (isLeading && i < 2)
      result += role === 'other' ? `${arg} ` : `${Number(arg) * scale[role] + (isMoved ? offset[role] : 0)} `
    })
  }
  return result
}
