import $ from 'jquery'
import { addCover, findFocused, removeCover } from '../display/covers.ts'
import { findBodyPage } from '../display/view-container.ts'
import '../gestures/tap.ts'
import { watchPress } from '../gestures/press.ts'
import { createBlock, createButton, createElement } from '../utilities/elements.ts'
import { focusFailing } from '../validation/marks.ts'
import { lookOf, rankOf, titleOf } from './severity.ts'

let shown: MessageBox | undefined

/** Adds one message to the page's message box, and shows the box. */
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

/** The list of messages that lies over the page, its popups and its pickers until the user has said "OK". */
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
    // Keys scroll a long list.
    this.#content.tabIndex = 0
    // Nothing else closes it, but some web views insist on a key that does.
    this.#container.setAttribute('closedby', 'none')
    this.#container.addEventListener('close', () => this.#close())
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
      // By key the user goes on where he was. After a touch that would bring up the keyboard.
      if (event.type === 'click' && this.#before instanceof HTMLElement) this.#before.focus()
    })
    return button
  }

  open(): void {
    this.#before = findFocused()
    findBodyPage().append(this.#screen, this.#box)
    // A field that loses the focus by this may add a message of its own.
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

  /** The header names the worst of the messages. */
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
