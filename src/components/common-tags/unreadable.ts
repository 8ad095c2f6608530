import { addMessage, getTextValue, isKnownUnsent, type ZovNode } from '#page'

/**
 * Whether the browser cannot read what the user has typed into a field for numbers or dates; the user is told then.
 * Such a field says that it is empty, and that must not reach the model, nor may a command act on it.
 */
export function isUnreadable(node: ZovNode, input: HTMLInputElement | HTMLTextAreaElement): boolean {
  if (!input.validity.badInput) return false
  if (isKnownUnsent(node)) return true
  const label = getTextValue(node.getAttribute('label'))
  addMessage('error', label ? `${label}: ${input.validationMessage}` : input.validationMessage)
  return true
}
