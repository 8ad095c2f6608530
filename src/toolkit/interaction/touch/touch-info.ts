import type { KroDisplayable } from '../../display/displayable.ts'
import type { KroTouch } from '../../events/input-events.ts'

/** What the touch manager knows about a finger, from its start until just after its end. */
export interface TouchInfo {
  /** The position on the screen, the last step, and the position where the finger started. */
  x: number
  y: number
  dx: number
  dy: number
  origx: number
  origy: number
  pageX: number
  pageY: number
  /** Whether lifting the finger can still be a tap. */
  fireClick: boolean
  /** Whether the finger has moved farther than it may tremble. */
  touchMoved: boolean
  startTarget: KroDisplayable | undefined
  /** The object under the finger. */
  currentObj: KroDisplayable | undefined
  startTouch: KroTouch
  lastTouch: KroTouch
  mode: 'defaultMode' | 'longPressMode'
  /** The object that a held finger was over last. */
  prevHoverObj?: KroDisplayable
  /** What this finger does together with a second one. */
  touchtype?: 'scroll' | 'pinch'
}

/** How far a finger may tremble, in pixels, before it counts as moving. */
const SLOP = 5

export function hasLeftItsPlace({ startTouch }: TouchInfo, { clientX, clientY }: KroTouch): boolean {
  return Math.abs(clientX - startTouch.clientX) > SLOP || Math.abs(clientY - startTouch.clientY) > SLOP
}

/** How far a finger must move to have a direction, as a part of the window's width. */
const MINIMUM_DISTANCE_REQUIRED_RATIO = 0.01
/** The distance along one axis counts if it is at least this part of the distance along the other. */
const INSIGNIFICANT_RATIO = 0.25
const ZOOM_DIVISOR = 10

/** Returns up or down, then left or right: "u", "dl" and so on. */
export function directionOf({ x, y, origx, origy }: TouchInfo, windowWidth: number): string | undefined {
  const [dx, dy] = [x - origx, y - origy]
  if (Math.hypot(dx, dy) < windowWidth * MINIMUM_DISTANCE_REQUIRED_RATIO) return undefined
  return letterOf(dy, dx, 'u', 'd') + letterOf(dx, dy, 'l', 'r') || undefined
}

function letterOf(way: number, other: number, back: string, forth: string): string {
  if (!way || Math.abs(way) < Math.abs(other) * INSIGNIFICANT_RATIO) return ''
  return way < 0 ? back : forth
}

function isSameDirection(first: string, second: string): boolean {
  if (first.length === second.length) return first === second
  return first.includes(second) || second.includes(first)
}

/** Returns what two fingers do together. Undefined until both have a direction. */
function kindOf(first: string | undefined, second: string | undefined): TouchInfo['touchtype'] {
  if (!first || !second) return undefined
  return isSameDirection(first, second) ? 'scroll' : 'pinch'
}

/** Returns how much two fingers zoom: negative while they move towards each other, undefined unless they pinch. */
export function zoomDeltaOf(first: TouchInfo, second: TouchInfo, windowWidth: number): number | undefined {
  const [firstWay, secondWay] = [directionOf(first, windowWidth), directionOf(second, windowWidth)]
  const kind = kindOf(firstWay, secondWay)
  if (!kind) return undefined
  first.touchtype = kind
  if (kind === 'scroll') return undefined
  const size = Math.abs(first.dy) / ZOOM_DIVISOR
  const isRightward = [firstWay!.includes('r'), secondWay!.includes('r')]
  if ((isRightward[0] && first.x < second.x) || (isRightward[1] && second.x < first.x)) return -size
  if ((isRightward[0] && first.x > second.x) || (isRightward[1] && second.x > first.x)) return size
  return undefined
}

/**
 * Returns how far fingers that move in the same direction pan. Whether two fingers scroll or pinch is decided once, by
 * their first movement.
 */
export function panDeltaOf(
  touches: readonly TouchInfo[],
  windowWidth: number,
): { deltaX: number; deltaY: number } | undefined {
  const [first, second] = touches
  if (!first) return undefined
  if (second && touches.length === 2) {
    first.touchtype ??= kindOf(directionOf(first, windowWidth), directionOf(second, windowWidth))
    if (first.touchtype !== 'scroll') return undefined
  }
  return { deltaX: mean(touches.map(({ dx }) => dx)), deltaY: mean(touches.map(({ dy }) => dy)) }
}

export function mean(values: readonly number[]): number {
  return values.reduce((sum, value) => sum + value, 0) / values.length
}
