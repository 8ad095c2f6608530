import { modes } from '../platform/modes.ts'

/** Takes the indicator down when a call that should have hidden it never comes. */
const FAILSAFE_TIME = 10_000
const FADE_TIME = 250

let requests = 0
/** How much is under way that is sure to end. */
let works = 0
let isFirstPageShown = false
let failsafe: ReturnType<typeof setTimeout> | undefined

/** How many calls of {@link hideLoadingIndicator} are still to come. */
export function countLoadingRequests(): number {
  return requests
}

/** Covers the page until as many calls of {@link hideLoadingIndicator} have come. */
export function showLoadingIndicator(): void {
  // The boot page comes with the indicator shown.
  if (requests++ > 0 || !isFirstPageShown) return
  setState('showing')
  armFailsafe()
}

function armFailsafe(): void {
  failsafe = setTimeout(() => (works > 0 ? armFailsafe() : killLoadingIndicator()), FAILSAFE_TIME)
}

/**
 * Covers the page until the answer is called, once, however long that takes: what the user pressed meanwhile would come
 * over him later. For work that is sure to end.
 */
export function coverPage(): () => void {
  works++
  showLoadingIndicator()
  return () => {
    works--
    hideLoadingIndicator()
  }
}

/** Takes the indicator down, whoever still asks for it. */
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

/** Ends the first page's indicator, whoever still asks for it; later it is {@link hideLoadingIndicator}. */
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
