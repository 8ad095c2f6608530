/**
 * Calls back when the mouse button that is down now is let go, wherever that happens: a widget hears only what happens
 * over it. Answers how to end the wait.
 */
export function onMouseRelease(callback: () => void): () => void {
  const stop = () => window.removeEventListener('mouseup', release, true)
  const release = () => {
    stop()
    callback()
  }
  window.addEventListener('mouseup', release, true)
  return stop
}
