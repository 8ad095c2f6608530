/**
 * Calls back when the mouse button that is down now is let go, wherever that happens: a widget hears only what happens
 * over it. Answers how to end the wait.
 */
export function onMouseRelease(callback: (event: MouseEvent) => void): () => void {
  window.addEventListener('mouseup', callback, { capture: true, once: true })
  return () => window.removeEventListener('mouseup', callback, true)
}

/** Follows a drag that begins now, wherever it goes. Answers how to end that before the button is let go. */
export function followMouse(move: (event: MouseEvent) => void, end: (event: MouseEvent) => void): () => void {
  window.addEventListener('mousemove', move, true)
  const stopMoving = () => window.removeEventListener('mousemove', move, true)
  const stopWaiting = onMouseRelease(event => {
    stopMoving()
    end(event)
  })
  return () => {
    stopMoving()
    stopWaiting()
  }
}
