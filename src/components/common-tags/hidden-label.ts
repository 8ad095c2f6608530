import { markSigns } from './signs.ts'

/** Creates a purely visual text. Assistive technology reads the name of the element around it. */
export function createHiddenLabel(text: unknown): HTMLElement {
  const label = document.createElement('label')
  label.role = 'presentation'
  label.ariaHidden = 'true'
  label.textContent = String(text)
  return markSigns(label)
}
