import $ from 'jquery'
import { agent, type DragExtra } from '#page'

const DIRECTIONS = [
  { way: 'deltaPageY', position: 'scrollTop', length: 'scrollHeight', visible: 'clientHeight' },
  { way: 'deltaPageX', position: 'scrollLeft', length: 'scrollWidth', visible: 'clientWidth' },
] as const

/** The area that is being scrolled, by direction. Once it has reached its end, an area around it takes over. */
const moving = new Map<object, HTMLElement>()

/** The generic web view of Android only scrolls whole pages, so the areas inside a page are scrolled by script. */
if (agent.subtype === 'Generic') {
  // Higher than for other drags, so that a tap does not have to be perfectly still.
  $(document as unknown as HTMLElement).drag('.zov-scrollable', {
    threshold: 15,
    drag: scroll,
    end: () => moving.clear(),
  })
}

/** Called for each area around the finger, the innermost first. */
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
