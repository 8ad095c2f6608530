/** Returns the focus to an element, or to the new one with the same id if it has been re-rendered since. */
export function returnFocus(element: Element | null): void {
  const successor = element?.isConnected ? element : element?.id && document.getElementById(element.id)
  if (successor instanceof HTMLElement) successor.focus({ preventScroll: true })
}

/**
 * Remembers the focused element within an element that is about to be re-rendered. The returned function focuses the
 * new element with the same id, and puts the caret back in its place.
 */
export function noteFocus(within: Element): () => void {
  const focused = document.activeElement
  if (!focused?.id || !within.contains(focused)) return () => {}
  const { selectionStart, selectionEnd } = focused as HTMLInputElement
  return () => {
    if (document.activeElement === focused) return
    const successor = document.getElementById(focused.id) as HTMLInputElement | null
    successor?.focus({ preventScroll: true })
    // Number and e-mail fields do not reveal their caret.
    if (typeof selectionStart === 'number') successor?.setSelectionRange?.(selectionStart, selectionEnd)
  }
}
