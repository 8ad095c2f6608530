import $ from 'jquery'
import { openPicker } from '#common-tags'
import { userLocale } from '#el'
import { createBlock, createButton, createElement, userText, watchPress } from '#page'
import { toText } from './date-text.ts'
import type { DateKind } from './date-value.ts'
import { type Choice, type Column, findColumns, toChoice, toDate } from './picker-columns.ts'

interface DatePicker {
  kind: DateKind
  /** The label of the field. */
  label: string
  /** The date that is shown first. */
  date: Date
}

type Half = 'date' | 'time'

/** Opens a picker for a date, a time of day or both, in three columns. `onSet` receives what the user has chosen. */
export function openDatePicker({ kind, label, date }: DatePicker, onSet: (choice: Choice) => void): void {
  const choice = toChoice(date)
  const columns = [0, 1, 2].map(createColumn)
  const table = createTable(columns)
  const tabs = { date: createTab('date'), time: createTab('time') }
  const halves: Half[] = kind === 'datetime' ? ['date', 'time'] : [kind]
  const fields = { date: findColumns('date'), time: findColumns('time') }
  let half = halves[0]!

  const show = () => {
    // Times are written from left to right in every language.
    table.dir = half === 'time' ? 'ltr' : ''
    columns.forEach((cells, at) => {
      const column = fields[half][at]
      for (const cell of Object.values(cells)) cell.hidden = !column
      if (column) showColumn(cells.value, column, column.show(choice))
    })
    for (const name of halves) tabs[name].text.textContent = toText(toDate(choice, date, kind), name)
  }
  const step = (at: number, by: 1 | -1) => {
    fields[half][at]!.step(choice, by)
    show()
  }
  const turnTo = (next: Half) => {
    half = next
    for (const name of halves) {
      const isSelected = name === half
      tabs[name].tab.className = `zov-inputDate-picker-${name}Tab${isSelected ? '-selected' : ''}`
      tabs[name].tab.ariaPressed = String(isSelected)
    }
    show()
  }

  columns.forEach(({ value, up, down }, at) => {
    stepOnPress(up, 'zov-inputDate-incrementButton', () => step(at, 1))
    stepOnPress(down, 'zov-inputDate-decrementButton', () => step(at, -1))
    value.addEventListener('keydown', event => {
      const by = KEYS[event.key]
      if (!by) return
      event.preventDefault()
      step(at, by)
    })
  })

  const picker = createBlock('zov-inputDate-picker-wrapper')
  if (kind === 'datetime') {
    for (const name of halves) $(tabs[name].tab).tap(() => turnTo(name))
    turnTo('date')
  } else {
    picker.classList.add(`zov-inputDate-picker-${kind}Only`)
    for (const { tab } of Object.values(tabs)) {
      tab.className = `zov-inputDate-picker-${kind}-header`
      tab.removeAttribute('role')
      tab.removeAttribute('tabindex')
    }
    tabs[kind === 'date' ? 'time' : 'date'].tab.style.display = 'none'
    show()
  }

  const setText = userText('zov_selectManyChoice_LABEL_BUTTON_SET')
  const cancelText = userText('zov_selectManyChoice_LABEL_BUTTON_CANCEL')
  const setButton = createTextButton('zov-inputDate-picker-setButton', setText)
  const cancelButton = createTextButton('zov-inputDate-picker-cancelButton', cancelText)
  picker.append(tabs.date.tab, tabs.time.tab, table, setButton, cancelButton)
  const overlay = createBlock('zov-inputDate-picker-modalOverlay')
  openPicker({ overlay, picker, setButton, cancelButton, label }, () => onSet(choice))
}

const KEYS: Record<string, 1 | -1> = { ArrowUp: 1, ArrowDown: -1 }

interface Cells {
  up: HTMLElement
  value: HTMLElement
  down: HTMLElement
}

function createColumn(at: number): Cells {
  const position = ['first', 'second', 'third'][at]
  const value = ['month', 'day', 'year'][at]
  const common =
    at === 2
      ? 'zov-inputDate-datePicker-col zov-inputDate-datePicker-lastCol'
      : 'zov-inputDate-datePicker-col'
  const cells = {
    up: createElement(
      'td',
      `zov-inputDate-datePicker-${position}Column-increment zov-inputDate-incrementButton ${common}`,
    ),
    value: createElement('td', `zov-inputDate-datePicker-${value}-text ${common}`),
    down: createElement(
      'td',
      `zov-inputDate-datePicker-${position}Column-decrement zov-inputDate-decrementButton ${common}`,
    ),
  }
  cells.value.role = 'spinbutton'
  cells.value.tabIndex = 0
  // With a keyboard or a screen reader, the user steps the value itself.
  cells.up.ariaHidden = 'true'
  cells.down.ariaHidden = 'true'
  return cells
}

function createTable(columns: Cells[]): HTMLElement {
  const table = createElement('table', 'zov-inputDate-datePicker-inner-container')
  table.role = 'presentation'
  for (const part of ['up', 'value', 'down'] as const) {
    const row = document.createElement('tr')
    row.append(...columns.map(cells => cells[part]))
    table.append(row)
  }
  return table
}

function showColumn(cell: HTMLElement, { field }: Column, text: string): void {
  const names = new Intl.DisplayNames(userLocale(), { type: 'dateTimeField' })
  cell.textContent = text
  cell.ariaLabel = names.of(field) ?? ''
  cell.ariaValueText = text
}

function stepOnPress(button: HTMLElement, className: string, step: () => void): void {
  watchPress(button, isPressed => {
    button.classList.toggle(className, !isPressed)
    button.classList.toggle(`${className}-selected`, isPressed)
    if (isPressed) step()
  })
}

function createTab(half: Half): { tab: HTMLElement; text: HTMLElement } {
  const text = createElement('span', `zov-inputDate-picker-${half}Tab-text`)
  text.dir = 'auto'
  return { tab: createButton('', text), text }
}

function createTextButton(className: string, text: string): HTMLElement {
  return createButton(className, createElement('span', 'zov-inputDate-picker-button-text', text))
}
