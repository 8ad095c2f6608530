/**
 * Calls back when the mouse button that is down now is let go, wherever that happens: a widget hears only what happens
 * over it. Answers how to end the wait.
 */
export function onMouseRelease(callback: (event: MouseEvent) => void): () => void {
  window.addEventListener('mouseup', callback, { capture: true, once: true })
  return () => window.removeEventListener('mouseup', callback, true)
}
