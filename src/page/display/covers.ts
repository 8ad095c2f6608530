/** What lies over the views: open popups and the message box. */
const covers = new Set<HTMLElement>()

/** Keeps keys and assistive technology away from the views until all that covers them is gone. */
export function addCover(cover: HTMLElement): void {
  // What is being typed beneath is handed over first.
  const focused = document.activeElement
  if (focused instanceof HTMLElement && !cover.contains(focused)) focused.blur()
  covers.add(cover)
  applyCovers()
}

export function removeCover(cover: HTMLElement): void {
  covers.delete(cover)
  applyCovers()
}

/** Brings the views in step with what covers them now. */
export function applyCovers(): void {
  for (const view of document.querySelectorAll<HTMLElement>('.zov-view-container')) {
    view.inert = covers.size > 0
    view.ariaHidden = String(view.inert)
  }
}
