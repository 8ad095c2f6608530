/** An arrow, for example. Words and numbers keep their own direction, but signs are mirrored with the page. */
const SIGNS = /^[^\p{L}\p{N}]+$/u

/** Marks a label that only consists of signs, for the style sheet. */
export function markSigns(label: HTMLElement): HTMLElement {
  if (SIGNS.test(label.textContent)) label.classList.add('zov-signs')
  return label
}
