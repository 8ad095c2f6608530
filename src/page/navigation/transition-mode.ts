import { getLocalValue } from '#el'

export const TRANSITION_MODE = '#{applicationScope.configuration.zovTransitionMode}'

/** Whether a page is rendered before its transition begins, or arrives while an empty view moves in. */
export function isTransitionAfterRender(): boolean {
  return getLocalValue(TRANSITION_MODE) !== 'placeholder'
}
