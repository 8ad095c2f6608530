import type { KroDisplayable } from '../../display/displayable.ts'
import type { KroTouch } from '../../events/input-events.ts'

/** What the touch manager knows of one finger, from its start until after its end. */
export interface TouchInfo {
  /** On the screen, with the last step and the place where the finger came down. */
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
  /** Whether the finger has left its place by more than a tremble. */
  touchMoved: boolean
  startTarget: KroDisplayable | undefined
  /** What lies under the finger. */
  currentObj: KroDisplayable | undefined
  startTouch: KroTouch
  lastTouch: KroTouch
  mode: 'defaultMode' | 'longPressMode'
  /** What a held finger was last over. */
  prevHoverObj?: KroDisplayable
  /** What this finger does together with a second one. */
  touchtype?: 'scroll' | 'pinch'
}

/** How far a finger may tremble. Whatever goes beyond is a movement. */
const SLOP = 5

export function hasLeftItsPlace({ startTouch }: TouchInfo, { clientX, clientY }: KroTouch): boolean {
  return Math.abs(clientX - startTouch.clientX) > SLOP || Math.abs(clientY - startTouch.clientY) > SLOP
}

/** A finger has a direction once it has gone this part of the window's width. */
const MINIMUM_DISTANCE_REQUIRED_RATIO = 0.01
/** The way along one axis counts when it is at least this part of that along the other. */
const INSIGNIFICANT_RATIO = 0.25
const ZOOM_DIVISOR = 10

/** Up or down, then left or right: "u", "dl" and so on. */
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

/** What two fingers do together; undefined until both have a direction. */
function kindOf(first: string | undefined, second: string | undefined): TouchInfo['touchtype'] {
  if (!first || !second) return undefined
  return isSameDirection(first, second) ? 'scroll' : 'pinch'
}

/** By how much two fingers zoom: below 0 while they close, nothing while they do not pinch. */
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

/** By how much fingers that move together pan. What two fingers do is decided once, by their first movement. */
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
