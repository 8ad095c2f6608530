import { createBlock, getTextValue, readChoice, readInteger, type TypeHandler, type ZovNode } from '#page'
import { sideOf } from './alignment.ts'

/** A table whose rows and cells are written out in the page document. */
export const tableLayout: TypeHandler = {
  create(node) {
    const table = document.createElement('table')
    for (const [name, attribute] of [
      ['border', 'borderWidth'],
      ['cellPadding', 'cellPadding'],
      ['cellSpacing', 'cellSpacing'],
    ] as const) {
      table.setAttribute(name, String(readInteger(node.getAttribute(attribute), 0)))
    }
    const halign = readChoice(node.getAttribute('halign'), 'start', 'center', 'end')
    if (halign !== 'start') table.setAttribute('align', sideOf(halign))
    table.classList.toggle(
      'zov-tableLayout-fixed',
      readChoice(node.getAttribute('layout'), 'fixed', 'weighted') === 'fixed',
    )
    table.setAttribute('summary', getTextValue(node.getAttribute('summary')))
    copyAttributes(node, table, { title: 'shortDesc', width: 'width' })
    appendChildren(node, table, ['TR'])
    return createBlock('zov-scrollable', table)
  },

  init(root) {
    shareWidth(root.querySelector('table')!)
  },
}

export const rowLayout: TypeHandler = {
  create(node) {
    const row = document.createElement('tr')
    appendChildren(node, row, ['TD', 'TH'])
    return row
  },

  init: measureAgain,
}

export const cellFormat: TypeHandler = {
  create(node) {
    const isHeader = String(node.getAttribute('header')) === 'true'
    const cell = document.createElement(isHeader ? 'th' : 'td')
    cell.colSpan = Math.max(1, readInteger(node.getAttribute('columnSpan'), 1))
    cell.rowSpan = Math.max(1, readInteger(node.getAttribute('rowSpan'), 1))
    const halign = readChoice(node.getAttribute('halign'), 'start', 'center', 'end')
    cell.setAttribute('align', sideOf(halign))
    cell.setAttribute('valign', readChoice(node.getAttribute('valign'), 'middle', 'top', 'bottom'))
    copyAttributes(node, cell, { title: 'shortDesc', width: 'width', height: 'height' })
    cell.append(...node.renderSubNodes())
    return cell
  },

  init: measureAgain,
}

/** Tables whose columns have their widths. */
const measured = new WeakSet<HTMLTableElement>()

/**
 * Lets the columns without a width share what the others leave. With the browser's own fixed layout, words would
 * overflow into the next cell. Only one row says how wide the columns are: the first one that has them all.
 */
function shareWidth(table: HTMLTableElement): void {
  measured.add(table)
  const rows = [...table.rows]
  const count = Math.max(...rows.map(({ cells }) => cells.length))
  const first = rows.find(({ cells }) => cells.length === count)
  for (const row of rows) {
    row.style.setProperty('--zov-column', row === first ? `${findShare([...row.cells])}%` : '')
  }
  if (first) keepPixels([...first.cells])
  let end = 0
  for (const [at, row] of rows.entries()) {
    row.classList.toggle('zov-tableLayout-besideTall', at < end)
    if (at >= end) end = at + (row.cells[0]?.rowSpan ?? 1)
  }
}

/** Updates the columns, once, when rows or cells have been rendered again without their table. */
function measureAgain(part: HTMLElement): void {
  const table = part.closest('table')
  if (table && measured.delete(table)) queueMicrotask(() => shareWidth(table))
}

/**
 * Keeps the widths in pixels beside columns with a share: browsers only leave them the width of their longest word, and a
 * picture none. Together, they take half of a small screen at most.
 */
function keepPixels(cells: readonly HTMLTableCellElement[]): void {
  const isShared = cells.some(({ width }) => !width)
  const pixels = cells.map(({ width }) => (isShared && !width.endsWith('%') && Number.parseFloat(width)) || 0)
  const sum = pixels.reduce((sum, width) => sum + width, 0)
  for (const [at, width] of pixels.entries()) {
    const least = width && `min(${width}px, ${(50 * width) / sum}vw)`
    cells[at]!.style.setProperty('--zov-least', least || '')
  }
}

/** Returns the width, in percent, of a column whose cell in this row does not specify one. */
function findShare(cells: readonly HTMLTableCellElement[]): number {
  const taken = cells.map(({ width }) => (width.endsWith('%') ? Number.parseFloat(width) : 0))
  const free = cells.filter(({ width }) => !width).reduce((count, { colSpan }) => count + colSpan, 0)
  return (100 - taken.reduce((sum, width) => sum + width, 0)) / (free || 1)
}

/** Appends the children that are allowed. Browsers would show any others above the table. */
function appendChildren(node: ZovNode, parent: HTMLElement, allowed: string[]): void {
  for (const child of node.renderSubNodes()) {
    if (allowed.includes(child.tagName)) parent.append(child)
    else console.error(`Illegal child found in ${node.getTag().getName()}: `, child)
  }
}

/** Copies attributes of a node to an element, if the node has them. */
function copyAttributes(node: ZovNode, element: HTMLElement, names: Record<string, string>): void {
  for (const [name, attribute] of Object.entries(names)) {
    const value = node.getAttribute(attribute) ?? null
    if (value !== null) element.setAttribute(name, String(value))
  }
}
