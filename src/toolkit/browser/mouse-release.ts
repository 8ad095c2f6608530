/**
 * Calls back when the mouse button that is now pressed is released, wherever the pointer is: a widget itself only
 * receives the events over it. Returns a function that cancels this.
 */
export function onMouseRelease(callback: (event: MouseEvent) => void): () => void {
  window.addEventListener('mouseup', callback, { capture: true, once: true })
  return () => window.removeEventListener('mouseup', callback, true)
}

/** Follows a drag that starts now, wherever the pointer goes. Returns a function that stops following it. */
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
