import { elementOf } from '../node/elements.ts'
import type { ZovNode } from '../node/zov-node.ts'

/** The controls that the user has to correct. */
const failing = new WeakSet<ZovNode>()

/** Marks a control as one that the user has to correct, until they change it. */
export function markFailing(control: ZovNode): void {
  failing.add(control)
  const element = elementOf(control)
  if (element) showMark(control, element)
}

/** Whether the control is marked, which means that the user has not changed it since. */
export function isFailing(control: ZovNode): boolean {
  return failing.has(control)
}

export function unmarkFailing(control: ZovNode): void {
  if (!failing.delete(control)) return
  const element = elementOf(control)
  if (element) setMark(element, false)
}

/** Marks an element of the control if the control has to be corrected, so that a re-rendered element keeps the mark. */
export function showMark(control: ZovNode, element: Element): void {
  if (!failing.has(control)) return
  setMark(element, true)
  element.addEventListener('input', () => unmarkFailing(control), { once: true })
}

function setMark(element: Element, isFailing: boolean): void {
  element.classList.toggle('zov-failing', isFailing)
  for (const field of element.querySelectorAll('input, select, textarea')) {
    field.ariaInvalid = isFailing ? 'true' : null
  }
}

/** Focuses the first marked control that can have the focus. Returns false if there is none. */
export function focusFailing(): boolean {
  const parts = document.querySelectorAll<HTMLElement>(
    '.zov-failing :is(input, select, textarea, [tabindex="0"])',
  )
  for (const part of parts) {
    part.focus()
    if (part === document.activeElement) return true
  }
  return false
}
