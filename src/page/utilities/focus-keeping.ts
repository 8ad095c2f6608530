/**
 * Notes what has the focus within an element that is about to be made anew. The answer gives the focus to the element
 * that has the same id then, with the caret where it was.
 */
export function noteFocus(within: Element): () => void {
  const focused = document.activeElement
  if (!focused?.id || !within.contains(focused)) return () => {}
  const { selectionStart, selectionEnd } = focused as HTMLInputElement
  return () => {
    if (document.activeElement === focused) return
    const successor = document.getElementById(focused.id) as HTMLInputElement | null
    successor?.focus({ preventScroll: true })
    // Fields for numbers and addresses keep their caret to themselves.
    if (typeof selectionStart === 'number') successor?.setSelectionRange?.(selectionStart, selectionEnd)
  }
}
