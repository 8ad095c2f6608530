import $ from 'jquery'
import { agent, type DragExtra } from '#page'

const DIRECTIONS = [
  { way: 'deltaPageY', position: 'scrollTop', length: 'scrollHeight', visible: 'clientHeight' },
  { way: 'deltaPageX', position: 'scrollLeft', length: 'scrollWidth', visible: 'clientWidth' },
] as const

/** The areas that the finger moves, by direction: each until it is at its end, then one around it. */
const moving = new Map<object, HTMLElement>()

/** The generic web view of Android scrolls nothing but whole pages: there the areas of a page follow the finger. */
if (agent.subtype === 'Generic') {
  // Wider than for other drags, so that a tap may be less than still.
  $(document as unknown as HTMLElement).drag('.zov-scrollable', {
    threshold: 15,
    drag: scroll,
    end: () => moving.clear(),
  })
}

/** Each area around the finger has a drag of its own, the innermost first. */
function scroll(this: HTMLElement, _event: JQuery.TriggeredEvent, extra: DragExtra): void {
  for (const direction of DIRECTIONS) {
    const { way, position, length, visible } = direction
    if (this[length] === this[visible] || (moving.get(direction) ?? this) !== this) continue
    const before = this[position]
    this[position] = before - extra[way]
    if (this[position] === before) moving.delete(direction)
    else moving.set(direction, this)
  }
}
