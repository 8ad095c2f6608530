import { returnFocus } from '../utilities/focus-keeping.ts'

/**
 * The popups, pickers and message box that cover the views, with a function that closes those that belong to a view.
 */
const covers = new Map<HTMLElement, (() => void) | undefined>()

/** The view that the user is about to leave, and the element that had the focus. */
let left: { view: HTMLElement | null; focused: Element | null } | undefined

/**
 * Keeps the keyboard and assistive technology out of the views until all covers are removed. `close` is called when the
 * user leaves the view.
 */
export function addCover(cover: HTMLElement, close?: () => void): void {
  // The field being edited reports its value first.
  const focused = document.activeElement
  if (focused instanceof HTMLElement && !cover.contains(focused)) focused.blur()
  covers.set(cover, close)
  applyCovers()
}

export function removeCover(cover: HTMLElement): void {
  covers.delete(cover)
  applyCovers()
}

/** Closes all covers that belong to the view being left, the latest first. Returns them, as they may take time to go. */
export function closeCovers(): HTMLElement[] {
  const closing = [...covers].filter(([, close]) => close).reverse()
  for (const [, close] of closing) close!()
  return closing.map(([cover]) => cover)
}

/**
 * Makes the field being edited report its value, and blocks the view: anything that the user did there from now on
 * would be lost. The returned function unblocks the view and restores the focus.
 */
export function closeView(view: HTMLElement | null): () => void {
  const focused = document.activeElement as HTMLElement | null
  focused?.blur()
  left = { view, focused }
  applyCovers()
  return () => {
    left = undefined
    applyCovers()
    if (document.activeElement === document.body) returnFocus(focused)
  }
}

/**
 * Returns the focused element, or the one that gets the focus back if the user stays in the view that they are leaving.
 */
export function findFocused(): Element | null {
  return left ? left.focused : document.activeElement
}

/** Makes views inert while something covers them or the user is leaving them, and active otherwise. */
export function applyCovers(): void {
  for (const view of document.querySelectorAll<HTMLElement>('.zov-view-container')) {
    view.inert = covers.size > 0 || view === left?.view
    view.ariaHidden = String(view.inert)
  }
}
