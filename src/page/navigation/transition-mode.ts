import { getLocalValue } from '#el'

export const TRANSITION_MODE = '#{applicationScope.configuration.zovTransitionMode}'

export const transitionMode = {
  /** Kept from the first navigation on: all of a feature's transitions are of one kind. */
  transitionAfterRender: null as boolean | null,
}

/** Whether a page is rendered before its transition begins, or arrives while an empty view moves in. */
export function isTransitionAfterRender(isFirstPage: boolean): boolean {
  const isAfter = transitionMode.transitionAfterRender ?? getLocalValue(TRANSITION_MODE) !== 'placeholder'
  // The configuration is not read yet when the first page is shown.
  if (!isFirstPage) transitionMode.transitionAfterRender = isAfter
  return isAfter
}
