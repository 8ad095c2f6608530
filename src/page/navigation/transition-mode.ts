import { getLocalValue } from '#el'

export const TRANSITION_MODE = '#{applicationScope.configuration.zovTransitionMode}'

export const transitionMode = {
  /** Set by the first navigation, so that all transitions of a feature are of one kind. */
  transitionAfterRender: null as boolean | null,
}

/** Whether a page is rendered before its transition begins. Otherwise, an empty view moves in and the page follows. */
export function isTransitionAfterRender(isFirstPage: boolean): boolean {
  const isAfter = transitionMode.transitionAfterRender ?? getLocalValue(TRANSITION_MODE) !== 'placeholder'
  // The configuration is not loaded yet when the first page is shown.
  if (!isFirstPage) transitionMode.transitionAfterRender = isAfter
  return isAfter
}
