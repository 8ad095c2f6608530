import type { Promised } from '#base'

/** Judges the groups that a command's "validationBehavior" tags name; rejected when the command must not act. */
export function validate(_command: Element | JQuery): Promised<[], []> {
  throw new Error('not built yet')
}

export function isValidating(): boolean {
  throw new Error('not built yet')
}

/** Reports from now on which required controls of a group are empty. */
export function requiredControlValueChanged(_group: Element | JQuery): void {
  throw new Error('not built yet')
}

/** Whether a node is on screen: rendered, visible and, for a popup, open. */
export function isNodeRendered(_node: unknown): boolean {
  throw new Error('not built yet')
}
