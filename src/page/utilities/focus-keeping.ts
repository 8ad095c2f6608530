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
