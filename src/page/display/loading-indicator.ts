import { modes } from '../platform/modes.ts'

/** When to hide the indicator if the call that should have hidden it never comes. */
const FAILSAFE_TIME = 10_000
const FADE_TIME = 250

let requests = 0
/** How many pieces of work are running that are certain to end. */
let works = 0
let isFirstPageShown = false
let failsafe: ReturnType<typeof setTimeout> | undefined

/** Returns how many calls of {@link hideLoadingIndicator} are still outstanding. */
export function countLoadingRequests(): number {
  return requests
}

/** Covers the page until {@link hideLoadingIndicator} has been called as many times. */
export function showLoadingIndicator(): void {
  // The boot page already shows the indicator.
  if (requests++ > 0 || !isFirstPageShown) return
  setState('showing')
  armFailsafe()
}

function armFailsafe(): void {
  failsafe = setTimeout(() => (works > 0 ? armFailsafe() : killLoadingIndicator()), FAILSAFE_TIME)
}

/**
 * Covers the page until the returned function is called, however long that takes: otherwise, whatever the user pressed
 * meanwhile would take effect later, unexpectedly. Only for work that is certain to end.
 */
export function coverPage(): () => void {
  works++
  showLoadingIndicator()
  return () => {
    works--
    hideLoadingIndicator()
  }
}

/** Hides the indicator, even if it is still needed. */
export function killLoadingIndicator(): void {
  clearTimeout(failsafe)
  modes.failsafeinvoked ||= modes.testmode
  fadeOut()
}

export function hideLoadingIndicator(): void {
  if (requests === 0 || --requests > 0) return
  clearTimeout(failsafe)
  setState('hidden')
}

/** Hides the first page's indicator, even if it is still needed. Later calls are like {@link hideLoadingIndicator}. */
export function hideLoadingIndicatorOnlyIfFirstTime(): void {
  if (isFirstPageShown) hideLoadingIndicator()
  else fadeOut()
  isFirstPageShown = true
}

function fadeOut(): void {
  requests = 0
  setState('hiding')
  setTimeout(() => {
    if (requests === 0) setState('hidden')
  }, FADE_TIME)
}

function setState(state: 'showing' | 'hiding' | 'hidden'): void {
  const indicator = document.getElementById('zov-loading')
  indicator?.classList.remove('showing', 'hiding', 'hidden')
  indicator?.classList.add(state)
  if (state === 'showing') document.body.setAttribute('aria-busy', 'true')
  else document.body.removeAttribute('aria-busy')
}
