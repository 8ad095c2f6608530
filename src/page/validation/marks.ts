import { elementOf } from '../node/elements.ts'
import type { ZovNode } from '../node/zov-node.ts'

/** Shows which of these controls the user has to change, each until he does. */
export function markFailing(controls: readonly ZovNode[], failing: ReadonlySet<ZovNode>): void {
  for (const control of controls) {
    const element = elementOf(control)
    if (!element) continue
    mark(element, failing.has(control))
    if (failing.has(control)) element.addEventListener('input', () => mark(element, false), { once: true })
  }
}

function mark(element: Element, isFailing: boolean): void {
  element.classList.toggle('zov-failing', isFailing)
  for (const field of element.querySelectorAll('input, select, textarea')) {
    field.ariaInvalid = isFailing ? 'true' : null
  }
}
