import { addMessage, getTextValue, isKnownUnsent, type ZovNode } from '#page'

/**
 * Whether the browser cannot parse what the user has typed into a field for numbers or dates. If so, the user sees an
 * error message. The browser reports such a field as empty, which must not reach the model, and commands must not act
 * on it.
 */
export function isUnreadable(node: ZovNode, input: HTMLInputElement | HTMLTextAreaElement): boolean {
  if (!input.validity.badInput) return false
  if (isKnownUnsent(node)) return true
  const label = getTextValue(node.getAttribute('label'))
  addMessage('error', label ? `${label}: ${input.validationMessage}` : input.validationMessage)
  return true
}
