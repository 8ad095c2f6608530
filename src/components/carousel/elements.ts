import { userText } from '#page'
import type { CarouselSettings } from './settings.ts'
import { createSpinBar, createSpinButtons, type SpinBar, type SpinButtons } from './spin-controls.ts'

/** The parts of a carousel. Which controls there are depends on the control area. */
export interface CarouselElements extends Partial<SpinButtons>, Partial<SpinBar> {
  root: HTMLElement
  /** The window on the items. */
  view: HTMLElement
  /** The text of the current item. */
  text: HTMLElement
  /** What stands with the current item: its text, alone or between the buttons. */
  caption: HTMLElement
  /** Says which item is the current one, and how many there are. */
  info?: HTMLElement
}

const MODE_CLASSES = { full: '', small: 'p_ZOVSmall', compact: 'p_ZOVCompact', none: '' }

/**
 * Puts the parts together around the items, in the order in which the user goes through them by key: the items, then
 * the controls. Where each part is seen is up to the style sheet.
 */
export function createElements(
  id: string,
  settings: CarouselSettings,
  items: HTMLElement[],
): CarouselElements {
  const { controlArea } = settings
  const vertical = settings.orientation === 'vertical' ? 'p_ZOVVertical' : ''
  const display = displayClass(settings)
  const mode = MODE_CLASSES[controlArea]

  const root = createPart('', 'zov-carousel', vertical)
  root.tabIndex = 0
  root.title = settings.shortDesc
  const view = createPart(`${id}::db`, 'zov-carousel_view', display)
  view.append(createRows(items))
  const text = createPart(`${id}::it`, 'zov-carousel_item-text', mode, vertical, display)
  const elements: CarouselElements = { root, view, text, caption: text }

  if (controlArea !== 'none') Object.assign(elements, createSpinButtons(id, settings))
  const { previous, next } = elements as SpinButtons
  if (controlArea === 'full' || controlArea === 'small') {
    const info = createPart(`${id}::si`, 'zov-carousel_spin-info', mode, vertical)
    info.role = 'presentation'
    info.ariaHidden = 'true'
    elements.info = info
    // Each button is known by its own tooltip and by the position.
    for (const button of [previous, next]) button.setAttribute('aria-labelledby', `${button.id} ${info.id}`)
  }
  if (controlArea === 'small' || controlArea === 'compact') {
    elements.caption = createPart(`${id}::ca`, 'zov-carousel_control-area', vertical, mode, display)
    elements.caption.append(previous, text, next)
  }
  root.append(view, elements.caption)
  if (controlArea === 'full') {
    const control = createPart(`${id}::sc`, 'zov-carousel_spin-control', vertical)
    Object.assign(elements, createSpinBar(id, settings))
    control.append(previous, elements.bar!, next)
    control.hidden = items.length === 0 && settings.displayItems === 'oneByOne'
    root.append(control)
  }
  if (elements.info) (controlArea === 'small' ? elements.caption : root).append(elements.info)
  elements.caption.classList.add('zov-carousel_caption')
  elements.caption.hidden = items.length === 0
  return elements
}

function createRows(items: HTMLElement[]): HTMLElement {
  const rows = createPart('')
  rows.setAttribute('data-zovRowCount', String(items.length))
  rows.append(...items)
  if (items.length === 0) {
    const text = document.createElement('span')
    text.className = 'zov-carousel_empty'
    text.textContent = userText('zov_carousel_MSG_NO_DATA')
    rows.append(text)
  }
  return rows
}

/** Puts an item on the strip. The overlay shades it while it stands at the side, and takes its taps. */
export function createItemWrapper(item: HTMLElement, key: unknown, settings: CarouselSettings): HTMLElement {
  const wrapper = createPart('', 'zov-carousel_item', displayClass(settings))
  const overlay = createPart('', 'zov-carousel_item-overlay')
  overlay.title = item.title
  wrapper.setAttribute('data-zovRk', String(key))
  wrapper.ariaHidden = 'true'
  item.inert = true
  wrapper.append(item, overlay)
  return wrapper
}

function displayClass({ displayItems }: CarouselSettings): string {
  return displayItems === 'circular' ? 'p_ZOVCircular' : 'p_ZOVOneByOne'
}

function createPart(id: string, ...classes: string[]): HTMLElement {
  const part = document.createElement('div')
  if (id) part.id = id
  part.className = classes.filter(Boolean).join(' ')
  return part
}
