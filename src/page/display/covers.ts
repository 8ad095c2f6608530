/** What lies over the views: popups, pickers and the message box. What belongs to a view closes with it. */
const covers = new Map<HTMLElement, (() => void) | undefined>()

/** The view that the user is about to leave, and what had the focus there. */
let left: { view: HTMLElement | null; focused: Element | null } | undefined

/**
 * Keeps keys and assistive technology away from the views until all that covers them is gone. `close` runs when the user
 * leaves the view.
 */
export function addCover(cover: HTMLElement, close?: () => void): void {
  // What is being typed beneath is handed over first.
  const focused = document.activeElement
  if (focused instanceof HTMLElement && !cover.contains(focused)) focused.blur()
  covers.set(cover, close)
  applyCovers()
}

export function removeCover(cover: HTMLElement): void {
  covers.delete(cover)
  applyCovers()
}

/** Closes all that belongs to the view being left, the latest first. */
export function closeCovers(): void {
  for (const close of [...covers.values()].reverse()) close?.()
}

/**
 * Has the field being edited hand over its value, and keeps the user from the view: what he did there from now on would
 * be lost. The answer lets him go on where he was.
 */
export function closeView(view: HTMLElement | null): () => void {
  const focused = document.activeElement as HTMLElement | null
  focused?.blur()
  left = { view, focused }
  applyCovers()
  return () => {
    left = undefined
    applyCovers()
    if (document.activeElement === document.body) focused?.focus({ preventScroll: true })
  }
}

/** What has the focus, or gets it back when the user stays in the view that he is about to leave. */
export function findFocused(): Element | null {
  return left ? left.focused : document.activeElement
}

/** Brings the views in step with what keeps the user from them now. */
export function applyCovers(): void {
  for (const view of document.querySelectorAll<HTMLElement>('.zov-view-container')) {
    view.inert = covers.size > 0 || view === left?.view
    view.ariaHidden = String(view.inert)
  }
}
