import $ from 'jquery'
import { addCover, findFocused, removeCover } from '../display/covers.ts'
import { findBodyPage } from '../display/view-container.ts'
import '../gestures/tap.ts'
import { watchPress } from '../gestures/press.ts'
import { createBlock, createButton, createElement } from '../utilities/elements.ts'
import { returnFocus } from '../utilities/focus-keeping.ts'
import { focusFailing } from '../validation/marks.ts'
import { lookOf, rankOf, titleOf } from './severity.ts'

let shown: MessageBox | undefined

/** Adds a message to the page's message box, and shows the box. */
export function addMessage(
  severity: string | null | undefined,
  summary: string,
  detail?: string | null,
  _clientId?: string | null,
): void {
  if (!shown) {
    shown = new MessageBox()
    shown.open()
  }
  shown.add(rankOf(severity), summary, detail)
}

export function isShown(summary: string): boolean {
  return shown?.has(summary) ?? false
}

/** A list of messages that covers the page, its popups and its pickers until the user presses "OK". */
class MessageBox {
  readonly #screen = createBlock('transparentScreen messageBoxScreen')
  readonly #box = createBlock('messageBox zov-scrollable')
  readonly #container = createElement('dialog', 'messageBoxContainer')
  readonly #header = createBlock('zov-messages-header')
  readonly #content = withRole('list', createBlock('messageBoxContent zov-scrollable'))
  #rank = Number.POSITIVE_INFINITY
  #before: Element | null = null

  constructor() {
    const footer = createBlock('zov-messages-footer', this.#createButton())
    this.#container.append(this.#header, this.#content, footer)
    this.#box.append(withRole('alertdialog', this.#container))
    // Allows keyboard users to scroll a long list.
    this.#content.tabIndex = 0
    // Only the button closes the box. Some web views still close it by key, which the listener handles.
    this.#container.setAttribute('closedby', 'none')
    this.#container.addEventListener('close', () => this.#close())
    // Throws while the page is still loading. The next message then gets a new box.
    findBodyPage().append(this.#screen, this.#box)
  }

  #createButton(): HTMLElement {
    const label = createBlock('zov-messages-btn-label zov-commandButton-label', 'OK')
    const button = createButton('zov-messages-btn zov-commandButton', label)
    button.autofocus = true
    watchPress(button, isPressed => button.classList.toggle('zov-selected', isPressed))
    $(button).tap(event => {
      event.preventDefault()
      event.stopPropagation()
      this.#close()
      if (focusFailing()) return
      // Keyboard users continue where they were. After a touch, the focus would open the phone's keyboard.
      if (event.type === 'click') returnFocus(this.#before)
    })
    return button
  }

  open(): void {
    this.#before = findFocused()
    // This takes the focus from a field, which may then add a message of its own.
    addCover(this.#box)
    this.#container.showModal()
  }

  add(rank: number, summary: string, detail?: string | null): void {
    if (rank < this.#rank) this.#setTitle(rank)
    const look = lookOf(rank)
    const text = createBlock(`zov-messages-text zov-messages-text-${look} zov-messages-${look}`, summary)
    if (detail) text.append(document.createElement('br'), detail)

    const previous = this.#content.lastElementChild?.firstElementChild
    if (previous) previous.classList.remove('zov-messages-last')
    else text.classList.add('zov-messages-first')
    text.classList.add('zov-messages-last')

    const icon = createBlock(`zov-messages-icon zov-messages-icon-${look}`)
    this.#content.append(withRole('listitem', createBlock('zov-messages-item', text, icon)))
  }

  has(summary: string): boolean {
    const texts = this.#content.querySelectorAll('.zov-messages-text')
    return Array.from(texts).some(({ textContent }) => textContent === summary)
  }

  /** Shows the highest severity of the messages in the header. */
  #setTitle(rank: number): void {
    this.#rank = rank
    const title = titleOf(rank)
    const heading = withRole('heading', createBlock('zov-messages-header-text', title))
    heading.ariaLevel = '1'
    this.#header.replaceChildren(heading)
    this.#container.ariaLabel = title
  }

  #close(): void {
    if (shown === this) shown = undefined
    $([this.#screen, this.#box]).remove()
    removeCover(this.#box)
  }
}

function withRole(role: string, element: HTMLElement): HTMLElement {
  element.role = role
  return element
}
