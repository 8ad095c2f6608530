import { createBlock, createElement, readChoice, type TypeHandler } from '#page'
import { sideOf } from './alignment.ts'

/** Arranges its children in a row, in a column, or inline like the words of a text. */
export const panelGroupLayout: TypeHandler = {
  create(node) {
    const children = node.renderSubNodes().get()
    const halign = readChoice(node.getAttribute('halign'), 'start', 'center', 'end')
    switch (node.getAttribute('layout')) {
      case 'horizontal':
        return createBlock('zov-scrollable', createRow(children, halign, node.getAttribute('valign')))
      case 'wrap':
        return createElement('span', 'zov-scrollable zov-wrap', ...children)
      default: {
        const column = createBlock('zov-scrollable', ...children.map(child => createBlock('', child)))
        if (halign !== 'start') for (const line of column.children) line.setAttribute('align', sideOf(halign))
        return column
      }
    }
  },
}

function createRow(children: HTMLElement[], halign: string, valign: string | undefined): HTMLElement {
  const table = document.createElement('table')
  const row = table.insertRow()
  if (halign === 'center') table.setAttribute('align', 'center')
  // An empty cell pushes the others to the end.
  if (halign === 'end') row.insertCell().setAttribute('width', '100%')
  for (const child of children) {
    const cell = row.insertCell()
    if (valign && ['top', 'middle', 'bottom'].includes(valign)) cell.setAttribute('valign', valign)
    cell.append(child)
  }
  return table
}
