import $ from 'jquery'
import { addCover, removeCover } from '../display/covers.ts'
import { findBodyPage } from '../display/view-container.ts'
import '../gestures/tap.ts'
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

/** The list of messages that lies over the page, its popups and its pickers until the user has said "OK". */
class MessageBox {
  readonly #screen = create('div', 'transparentScreen messageBoxScreen')
  readonly #box = create('dialog', 'messageBox zov-scrollable', 'none')
  readonly #container = create('div', 'messageBoxContainer', 'alertdialog')
  readonly #header = create('div', 'zov-messages-header')
  readonly #content = create('div', 'messageBoxContent zov-scrollable', 'list')
  #rank = Number.POSITIVE_INFINITY
  #before: Element | null = null

  constructor() {
    const label = create('span', 'zov-messages-btn-label zov-commandButton-label')
    label.textContent = 'OK'
    const button = create('div', 'zov-messages-btn zov-commandButton', 'button')
    button.tabIndex = 0
    button.append(label)
    const footer = create('div', 'zov-messages-footer')
    footer.append(button)
    const press = (isPressed: boolean) => () => button.classList.toggle('zov-selected', isPressed)
    $(button).on('touchstart mousedown', press(true))
    $(button).on('touchend touchcancel mouseup mouseout', press(false))
    $(button).tap(event => {
      event.preventDefault()
      event.stopPropagation()
      this.#close()
      // By key the user goes on where he was. After a touch that would bring up the keyboard.
      if (event.type === 'click' && this.#before instanceof HTMLElement) this.#before.focus()
    })
    this.#container.append(this.#header, this.#content, footer)
    this.#box.append(this.#container)
    // Nothing else closes it, but some web views insist on a key that does.
    this.#box.setAttribute('closedby', 'none')
    this.#box.addEventListener('close', () => this.#close())
  }

  open(): void {
    this.#before = document.activeElement
    findBodyPage().append(this.#screen, this.#box)
    // A field that loses the focus by this may add a message of its own.
    addCover(this.#box)
    this.#box.showModal()
  }

  add(rank: number, summary: string, detail?: string | null): void {
    if (rank < this.#rank) this.#setTitle(rank)
    const look = lookOf(rank)
    const text = create(
      'div',
      `zov-messages-text zov-messages-text-${look} zov-messages-${look} zov-messages-last`,
    )
    text.append(summary)
    if (detail) text.append(document.createElement('br'), detail)

    const previous = this.#content.lastElementChild?.firstElementChild
    if (previous) previous.classList.remove('zov-messages-last')
    else text.classList.add('zov-messages-first')

    const item = create('div', 'zov-messages-item', 'listitem')
    item.append(text, create('div', `zov-messages-icon zov-messages-icon-${look}`))
    this.#content.append(item)
  }

  /** The header names the worst of the messages. */
  #setTitle(rank: number): void {
    this.#rank = rank
    const label = create('div', 'zov-messages-header-text', 'heading')
    label.textContent = titleOf(rank)
    this.#header.replaceChildren(label)
    this.#container.ariaLabel = label.textContent
  }

  #close(): void {
    if (shown === this) shown = undefined
    $([this.#screen, this.#box]).remove()
    removeCover(this.#box)
  }
}

function create<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  className: string,
  role: string | null = null,
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag)
  element.className = className
  element.role = role
  return element
}
