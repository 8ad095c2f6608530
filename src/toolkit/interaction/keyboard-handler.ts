import { KroObj } from '../core/obj.ts'
import { KroMath } from '../draw/math.ts'
import type { KroRectangle } from '../draw/values.ts'
import { KroKeyboardEvent } from '../events/input-events.ts'
import type { KroEventManager } from './event-manager/event-manager.ts'
import type { KroKeyboardNavigable } from './logical-object.ts'

const { UP_ARROW, DOWN_ARROW, LEFT_ARROW, RIGHT_ARROW } = KroKeyboardEvent
const ARROWS: unknown[] = [UP_ARROW, DOWN_ARROW, LEFT_ARROW, RIGHT_ARROW]

type KeyEvent = Pick<KroKeyboardEvent, 'keyCode'>

/** Moves the keyboard focus from object to object. The event manager holds the focus. */
export class KroKeyboardHandler extends KroObj {
  /** Objects farther off the direction of the arrow than these angles count as more distant than they are. */
  static readonly _OPTIMAL_ANGLE1 = KroMath.degreesToRads(15)
  static readonly _OPTIMAL_ANGLE2 = KroMath.degreesToRads(40)
  static readonly _SUBOPTIMAL_ANGLE_PENALTY1 = 2
  static readonly _SUBOPTIMAL_ANGLE_PENALTY2 = 6

  declare _eventManager: KroEventManager

  constructor(manager?: KroEventManager) {
    super()
    if (new.target === KroKeyboardHandler) this.Init(manager!)
  }

  Init(manager: KroEventManager, ..._args: any[]): void {
    this._eventManager = manager
  }

  /** Returns the object that now has the focus, or undefined if the key does not move it. */
  processKeyDown(event: KroKeyboardEvent): KroKeyboardNavigable | undefined {
    const current = this._eventManager.getFocus()
    if (!current || !(this.isNavigationEvent(event) || this.isMultiSelectEvent(event))) return undefined
    event.preventDefault()
    const next = current.getNextNavigable(event)
    this._eventManager.setFocus(next)
    return next
  }

  isNavigationEvent(event: KroKeyboardEvent): boolean {
    return ARROWS.includes(event.keyCode)
  }

  /** Whether the key also selects the object that it leads to. */
  isSelectionEvent(_event: KroKeyboardEvent): boolean {
    return false
  }

  isMultiSelectEvent(_event: KroKeyboardEvent): boolean {
    return false
  }

  isContextMenuEvent(event: KroKeyboardEvent): boolean {
    return event.keyCode === KroKeyboardEvent.M && !!event.ctrlKey && !!event.altKey
  }

  /** Returns the leftmost object, or the topmost one if there are several. */
  getDefaultNavigable<Navigable extends KroKeyboardNavigable>(
    navigables: readonly Navigable[] | undefined,
  ): Navigable | undefined {
    return leastOf(navigables ?? [], (a, b) => {
      const [first, second] = [a.getKeyboardBoundingBox(), b.getKeyboardBoundingBox()]
      return first.x - second.x || first.y - second.y
    })
  }

  /** Returns the nearest object that lies straight ahead, or the current one if there is none. */
  static getNextNavigable<Navigable extends KroKeyboardNavigable>(
    current: Navigable | undefined,
    event: KeyEvent,
    navigables: readonly Navigable[] | undefined,
  ): Navigable | undefined {
    if (!current) return navigables?.[0]
    const key = event.keyCode
    const box = current.getKeyboardBoundingBox()
    const sign = key === UP_ARROW || key === LEFT_ARROW ? -1 : 1
    const distanceTo = (other: KroKeyboardNavigable) =>
      sign * KroKeyboardHandler._computeDelta(box, other.getKeyboardBoundingBox(), key)
    const ahead = navigables!.filter(other => {
      if (other === current || distanceTo(other) <= 0) return false
      return KroKeyboardHandler._isInBounds(box, other.getKeyboardBoundingBox(), key)
    })
    return leastOf(ahead, (a, b) => distanceTo(a) - distanceTo(b)) ?? current
  }

  static _isInBounds(current: KroRectangle, candidate: KroRectangle, key: number | undefined): boolean {
    if (isVertical(key)) return current.x < candidate.x + candidate.w && current.x + current.w > candidate.x
    return isHorizontal(key) && current.y < candidate.y + candidate.h && current.y + current.h > candidate.y
  }

  static _computeDelta(current: KroRectangle, candidate: KroRectangle, key: number | undefined): number {
    const [from, to] = [current.getCenter(), candidate.getCenter()]
    if (isVertical(key)) return to.y - from.y
    return isHorizontal(key) ? to.x - from.x : 0
  }

  /**
   * Returns the nearest object in the direction of the arrow. Objects that touch the current one win over those that do
   * not. For other keys, returns the nearest object of all.
   */
  static getNextAdjacentNavigable<Navigable extends KroKeyboardNavigable>(
    current: Navigable | undefined,
    event: KeyEvent,
    navigables: readonly Navigable[] | undefined,
  ): Navigable | undefined {
    if (!navigables || !current) return navigables?.[0]
    const key = event.keyCode
    let best = current
    let bestDistance = Number.MAX_VALUE
    let isBestInContact = false
    for (const other of navigables) {
      if (other === current || !KroKeyboardHandler._isValidDestination(other, current, key)) continue
      const isInContact = KroKeyboardHandler._calcInContact(other, current, key)
      if (isBestInContact && !isInContact) continue
      const distance = KroKeyboardHandler._calcDistanceAngleWeighted(other, current, key)
      if (isInContact === isBestInContact && distance >= bestDistance) continue
      best = other
      bestDistance = distance
      isBestInContact = isInContact
    }
    return best
  }

  static _isValidDestination(
    obj: KroKeyboardNavigable,
    current: KroKeyboardNavigable,
    key: number | undefined,
  ): boolean {
    const [to, from] = [obj.getKeyboardBoundingBox(), current.getKeyboardBoundingBox()]
    if (key === UP_ARROW) return isAtMost(to.y, from.y)
    if (key === DOWN_ARROW) return isAtMost(from.y, to.y)
    if (key === LEFT_ARROW) return isAtMost(to.x, from.x)
    if (key === RIGHT_ARROW) return isAtMost(from.x, to.x)
    return true
  }

  static _calcInContact(
    obj: KroKeyboardNavigable,
    current: KroKeyboardNavigable,
    key: number | undefined,
  ): boolean {
    const [to, from] = [obj.getKeyboardBoundingBox(), current.getKeyboardBoundingBox()]
    if (isVertical(key) && !KroKeyboardHandler._isVerticallyAligned(to, from)) return false
    if (isHorizontal(key) && !KroKeyboardHandler._isHorizontallyAligned(to, from)) return false
    if (key === UP_ARROW) return isAtMost(from.y, to.y + to.h)
    if (key === DOWN_ARROW) return isAtMost(to.y, from.y + from.h)
    if (key === LEFT_ARROW) return isAtMost(from.x, to.x + to.w)
    if (key === RIGHT_ARROW) return isAtMost(to.x, from.x + from.w)
    return false
  }

  static _isVerticallyAligned(a: KroRectangle, b: KroRectangle): boolean {
    return (a.x >= b.x && a.x <= b.x + b.w) || (b.x >= a.x && b.x <= a.x + a.w)
  }

  static _isHorizontallyAligned(a: KroRectangle, b: KroRectangle): boolean {
    return (a.y >= b.y && a.y <= b.y + b.h) || (b.y >= a.y && b.y <= a.y + a.h)
  }

  /** Returns the distance between two objects, increased if the object lies off the direction of the arrow. */
  static _calcDistanceAngleWeighted(
    obj: KroKeyboardNavigable,
    current: KroKeyboardNavigable,
    key: number | undefined,
  ): number {
    const [to, from] = [
      obj.getKeyboardBoundingBox().getCenter(),
      current.getKeyboardBoundingBox().getCenter(),
    ]
    const [dx, dy] = [Math.abs(to.x - from.x), Math.abs(to.y - from.y)]
    const distance = Math.hypot(dx, dy)
    if (!ARROWS.includes(key)) return distance
    const angle = isHorizontal(key) ? Math.atan2(dy, dx) : Math.atan2(dx, dy)
    if (angle > KroKeyboardHandler._OPTIMAL_ANGLE2) {
      return distance * KroKeyboardHandler._SUBOPTIMAL_ANGLE_PENALTY2
    }
    return angle > KroKeyboardHandler._OPTIMAL_ANGLE1
      ? distance * KroKeyboardHandler._SUBOPTIMAL_ANGLE_PENALTY1
      : distance
  }

  static _areEqualWithinTolerance(a: number, b: number): boolean {
    return Math.abs(a - b) <= TOLERANCE
  }
}
KroObj.createSubclass(KroKeyboardHandler, KroObj, 'KroKeyboardHandler')

const TOLERANCE = 0.0000001

function isAtMost(a: number, b: number): boolean {
  return a < b || KroKeyboardHandler._areEqualWithinTolerance(a, b)
}

function isVertical(key: number | undefined): boolean {
  return key === UP_ARROW || key === DOWN_ARROW
}

function isHorizontal(key: number | undefined): boolean {
  return key === LEFT_ARROW || key === RIGHT_ARROW
}

/** Returns the least value, or the first one if several are equal. */
function leastOf<Value>(
  values: readonly Value[],
  compare: (a: Value, b: Value) => number,
): Value | undefined {
  return values.length
    ? values.reduce((least, value) => (compare(value, least) < 0 ? value : least))
    : undefined
}
