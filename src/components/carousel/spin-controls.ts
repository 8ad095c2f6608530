import { userText } from '#page'
import type { CarouselSettings } from './settings.ts'

export interface SpinButtons {
  previous: HTMLElement
  next: HTMLElement
}

export interface SpinBar {
  bar: HTMLElement
  /** The part of the bar that the user drags. It is larger than the visible thumb. */
  thumbContainer: HTMLElement
  thumb: HTMLElement
}

export const MODE_CLASSES = { full: '', small: 'p_ZOVSmall', compact: 'p_ZOVCompact', none: '' }

export function createSpinButtons(id: string, settings: CarouselSettings): SpinButtons {
  const create = (name: string, direction: string, tooltip: string) => {
    const button = document.createElement('button')
    button.type = 'button'
    const mode = MODE_CLASSES[settings.controlArea] || 'p_ZOVFull'
    button.className = `${classOf(`${direction}-icon-style`, settings)} ${mode}`
    // Not all browsers focus a button that is tapped.
    button.addEventListener('click', () => button.focus())
    return finish(button, `${id}::${name}`, tooltip)
  }
  return {
    previous: create('sp', 'previous', userText('zov_carousel_TIP_SPIN_TO_PREVIOUS_ITEM')),
    next: create('sn', 'next', userText('zov_carousel_TIP_SPIN_TO_NEXT_ITEM')),
  }
}

export function createSpinBar(id: string, settings: CarouselSettings): SpinBar {
  const bar = document.createElement('div')
  const thumbContainer = document.createElement('div')
  const thumb = document.createElement('div')
  bar.id = `${id}::sb`
  bar.className = 'zov-carousel_spin-bar'
  bar.classList.toggle('p_ZOVVertical', settings.orientation === 'vertical')
  thumbContainer.id = `${id}::st`
  thumbContainer.className = classOf('thumb-container', settings)
  thumb.className = classOf('thumb-icon-style', settings)
  thumb.role = 'presentation'
  thumb.ariaHidden = 'true'
  bar.append(thumbContainer)
  thumbContainer.append(finish(thumb, `${id}::sti`, userText('zov_carousel_TIP_SPIN_THUMB')))
  return { bar, thumbContainer, thumb }
}

function classOf(name: string, { orientation }: CarouselSettings): string {
  return `zov-carousel_spin-${orientation === 'vertical' ? 'v' : 'h'}-${name}`
}

function finish(control: HTMLElement, id: string, tooltip: string): HTMLElement {
  control.id = id
  control.title = tooltip
  return control
}

type SpinControls = Partial<SpinButtons & SpinBar & { info: HTMLElement }>

/** Shows whether the user can turn the strip. */
export function showDisabled({ previous, next, bar, thumb }: SpinControls, isDisabled: boolean): void {
  for (const control of [previous, next, thumb]) {
    if (!control) continue
    control.tabIndex = isDisabled ? -1 : 0
    control.ariaDisabled = String(isDisabled)
  }
  for (const element of [previous, next, thumb, bar]) element?.classList.toggle('p_ZOVDisabled', isDisabled)
}

/** Shows the position among the items. It may be between two of them while the thumb is dragged. */
export function showPosition(
  { previous, next, bar, info }: SpinControls,
  position: number,
  count: number,
  disabled: boolean,
): void {
  const index = Math.round(position)
  if (previous) setDisabled(previous, disabled || index === 0)
  if (next) setDisabled(next, disabled || index === count - 1)
  const text = document.createElement('span')
  if (count > 0) text.textContent = userText('zov_carousel_TIP_SPIN_INFO_X_OF_Y', index + 1, count)
  info?.replaceChildren(text)
  for (const element of [bar, info]) {
    element?.style.setProperty('--zov-carousel-position', String(position / Math.max(1, count - 1)))
  }
}

/** Disables a single button. In the full control area, the class means that the whole carousel is disabled. */
function setDisabled(button: HTMLElement, isDisabled: boolean): void {
  button.ariaDisabled = String(isDisabled)
  if (!button.classList.contains('p_ZOVFull')) button.classList.toggle('p_ZOVDisabled', isDisabled)
}
