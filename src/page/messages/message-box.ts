import $ from 'jquery'
import { addCover, removeCover } from '../display/covers.ts'
import { findBodyPage } from '../display/view-container.ts'
import { lookOf, rankOf, titleOf } from './severity.ts'

/** Popups and pickers lie beneath the box, also those that open later. */
const LEVEL = 1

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

/** The list of messages that lies over the page until the user has taken note of them. */
class MessageBox {
  readonly #screen = create('transparentScreen messageBoxScreen')
  readonly #box = create('messageBox zov-scrollable')
  readonly #container = create('messageBoxContainer', 'alertdialog')
  readonly #header = create('zov-messages-header')
  readonly #content = create('messageBoxContent', 'list')
  readonly #button = create('zov-messages-btn zov-commandButton', 'button')
  #before: Element | null = null
  #rank = Number.POSITIVE_INFINITY

  constructor() {
    const label = create('zov-messages-btn-label zov-commandButton-label')
    const footer = create('zov-messages-footer')
    label.textContent = 'OK'
    this.#button.tabIndex = 0
    this.#button.append(label)
    footer.append(this.#button)
    $(this.#button).tap(event => this.#close(event))

    this.#container.ariaModal = 'true'
    this.#container.append(this.#header, this.#content, footer)
    this.#box.append(this.#container)
  }

  open(): void {
    this.#before = document.activeElement
    findBodyPage().append(this.#screen, this.#box)
    // A field that loses the focus by this may add a message of its own.
    addCover(this.#box, LEVEL)
    this.#button.focus()
  }

  add(rank: number, summary: string, detail?: string | null): void {
    if (rank < this.#rank) this.#setTitle(rank)
    const look = lookOf(rank)
    const text = create(`zov-messages-text zov-messages-text-${look} zov-messages-${look} zov-messages-last`)
    text.append(summary)
    if (detail) text.append(document.createElement('br'), detail)

    const previous = this.#content.lastElementChild?.firstElementChild
    if (previous) previous.classList.remove('zov-messages-last')
    else text.classList.add('zov-messages-first')

    const item = create('zov-messages-item', 'listitem')
    item.append(text, create(`zov-messages-icon zov-messages-icon-${look}`))
    this.#content.append(item)
  }

  /** The header names the worst of the messages. */
  #setTitle(rank: number): void {
    this.#rank = rank
    const label = create('zov-messages-header-text', 'heading')
    label.textContent = titleOf(rank)
    this.#header.replaceChildren(label)
    this.#container.ariaLabel = label.textContent
  }

  #close(event: JQuery.TriggeredEvent): void {
    event.preventDefault()
    event.stopPropagation()
    shown = undefined
    $([this.#screen, this.#box]).remove()
    removeCover(this.#box)
    // By key the user goes on where he was. After a touch that would bring up the keyboard.
    if (event.type === 'click' && this.#before instanceof HTMLElement) this.#before.focus()
  }
}

function create(className: string, role?: string): HTMLElement {
  const element = document.createElement('div')
  element.className = className
  if (role) element.role = role
  return element
}
