import { createBlock, createElement, userText } from '#page'
import type { CarouselSettings } from './settings.ts'
import {
  createSpinBar,
  createSpinButtons,
  MODE_CLASSES,
  type SpinBar,
  type SpinButtons,
} from './spin-controls.ts'

/** The elements of a carousel. */
export interface CarouselElements extends Controls {
  root: HTMLElement
  /** The visible area, in which the items move. */
  view: HTMLElement
  /** Contains the items. Its attributes tell the scripts of a page which item is current. */
  rows: HTMLElement
  /** The text of the current item. */
  text: HTMLElement
}

/** The controls. Which of them exist depends on the control area. */
interface Controls extends Partial<SpinButtons>, Partial<SpinBar> {
  /** What is shown next to the current item: its text, alone or between the buttons. */
  caption: HTMLElement
  /** Shows which item is the current one, and how many there are. */
  info?: HTMLElement
}

/**
 * Creates the elements in the order of their tab stops: the items, then the controls. The style sheet determines where
 * each of them appears.
 */
export function createElements(id: string, settings: CarouselSettings): CarouselElements {
  const view = createPart(`${id}::db`, 'zov-carousel_view', displayClass(settings))
  const rows = createBlock('')
  view.append(rows)
  const text = createPart(
    `${id}::it`,
    'zov-carousel_item-text',
    MODE_CLASSES[settings.controlArea],
    orientationClass(settings),
    displayClass(settings),
  )
  const { below, ...controls } = createControls(id, settings, text)
  controls.caption.classList.add('zov-carousel_caption')

  const root = createPart('', 'zov-carousel', orientationClass(settings))
  root.tabIndex = 0
  root.title = settings.shortDesc
  root.append(view, controls.caption, ...below)
  return { root, view, rows, text, ...controls }
}

function createControls(
  id: string,
  settings: CarouselSettings,
  text: HTMLElement,
): Controls & { below: HTMLElement[] } {
  const { controlArea } = settings
  if (controlArea === 'none') return { caption: text, below: [] }

  const buttons = createSpinButtons(id, settings)
  const { previous, next } = buttons
  const info = controlArea === 'compact' ? undefined : createInfo(id, settings, buttons)
  if (controlArea === 'full') {
    const spinBar = createSpinBar(id, settings)
    const control = createPart(`${id}::sc`, 'zov-carousel_spin-control', orientationClass(settings))
    control.append(previous, spinBar.bar, next)
    return { ...buttons, ...spinBar, info, caption: text, below: [control, info!] }
  }
  const caption = createPart(
    `${id}::ca`,
    'zov-carousel_control-area',
    orientationClass(settings),
    MODE_CLASSES[controlArea],
    displayClass(settings),
  )
  caption.append(previous, text, next, info ?? '')
  return { ...buttons, info, caption, below: [] }
}

function createInfo(id: string, settings: CarouselSettings, buttons: SpinButtons): HTMLElement {
  const mode = MODE_CLASSES[settings.controlArea]
  const info = createPart(`${id}::si`, 'zov-carousel_spin-info', mode, orientationClass(settings))
  info.role = 'presentation'
  info.ariaHidden = 'true'
  for (const button of Object.values(buttons)) {
    // The button is named by its own tooltip, followed by the position.
    button.setAttribute('aria-labelledby', `${button.id} ${info.id}`)
  }
  return info
}

/** Creates the text that is shown if there are no items. */
export function createEmptyText(): HTMLElement {
  return createElement('span', 'zov-carousel_empty', userText('zov_carousel_MSG_NO_DATA'))
}

/**
 * Wraps an item for the strip. An item at the side cannot have the focus, and an overlay shades it and receives its
 * taps.
 */
export function createItemWrapper(item: HTMLElement, settings: CarouselSettings): HTMLElement {
  const wrapper = createPart('', 'zov-carousel_item', displayClass(settings))
  wrapper.ariaHidden = 'true'
  item.inert = true
  const overlay = createPart('', 'zov-carousel_item-overlay')
  overlay.title = item.title
  wrapper.append(item, overlay)
  return wrapper
}

function displayClass({ displayItems }: CarouselSettings): string {
  return displayItems === 'circular' ? 'p_ZOVCircular' : 'p_ZOVOneByOne'
}

function orientationClass({ orientation }: CarouselSettings): string {
  return orientation === 'vertical' ? 'p_ZOVVertical' : ''
}

function createPart(id: string, ...classes: string[]): HTMLElement {
  const part = createBlock(classes.filter(Boolean).join(' '))
  if (id) part.id = id
  return part
}
