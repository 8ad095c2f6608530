/** What lies over the views: open popups and the message box, each with its level. */
const covers = new Map<HTMLElement, number>()

/**
 * Keeps keys and assistive technology away from the views, and from all covers but the uppermost. Of one level the
 * latest is the uppermost.
 */
export function addCover(cover: HTMLElement, level = 0): void {
  // What is being typed beneath is handed over first.
  const focused = document.activeElement
  if (focused instanceof HTMLElement && !cover.contains(focused)) focused.blur()
  covers.delete(cover)
  covers.set(cover, level)
  applyCovers()
}

export function removeCover(cover: HTMLElement): void {
  covers.delete(cover)
  applyCovers()
}

/** Brings the views in step with what covers them now. */
export function applyCovers(): void {
  const upmost = [...covers].reduce<[HTMLElement | null, number]>(
    (highest, next) => (next[1] >= highest[1] ? next : highest),
    [null, 0],
  )[0]
  for (const cover of covers.keys()) cover.inert = cover !== upmost
  for (const view of document.querySelectorAll<HTMLElement>('.zov-view-container')) {
    view.inert = upmost !== null
    view.ariaHidden = String(upmost !== null)
  }
}
