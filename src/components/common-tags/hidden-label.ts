/** A text to look at. Assistive technology reads the name of what it stands in. */
export function createHiddenLabel(text: unknown): HTMLElement {
  const label = document.createElement('label')
  label.role = 'presentation'
  label.ariaHidden = 'true'
  label.textContent = String(text)
  return label
}
