import { createBlock, createElement, readChoice, type TypeHandler } from '#page'
import { sideOf } from './alignment.ts'

/** Arranges its children in a row, in a column, or inline like the words of a text. */
export const panelGroupLayout: TypeHandler = {
  create(node) {
    const children = node.renderSubNodes().get()
    const halign = readChoice(node.getAttribute('halign'), 'start', 'center', 'end')
    const classes = `zov-scrollable zov-halign-${halign}`
    switch (node.getAttribute('layout')) {
      case 'horizontal':
        return createBlock(classes, createRow(children, halign, node.getAttribute('valign')))
      case 'wrap':
        return createElement('span', 'zov-scrollable zov-wrap', ...children)
      default: {
        const column = createBlock(classes, ...children.map(child => createBlock('', child)))
        if (halign !== 'start') for (const line of column.children) line.setAttribute('align', sideOf(halign))
        return column
      }
    }
  },
}

function createRow(children: HTMLElement[], halign: string, valign: string | undefined): HTMLElement {
  const table = document.createElement('table')
  const row = table.insertRow()
  row.className = `zov-panelGroupLayout-row zov-halign-${halign}`
  if (halign === 'center') table.setAttribute('align', 'center')
  // An empty cell pushes the others to the end.
  if (halign === 'end') row.insertCell().setAttribute('width', '100%')
  for (const child of children) {
    const cell = row.insertCell()
    cell.className = 'zov-panelGroupLayout-cell'
    if (valign && ['top', 'middle', 'bottom'].includes(valign)) cell.setAttribute('valign', valign)
    cell.append(child)
    if (child.hasAttribute('style')) placeChild(cell)
    replacements.observe(cell, { childList: true })
  }
  return table
}

/**
 * Gives a cell the share of the row that its child specifies. In the cell, it would be one of the child's own width. A
 * text that is aligned to the end is at the end of the row.
 */
function placeChild(cell: HTMLElement): void {
  const { style } = cell.firstElementChild as HTMLElement
  // Texts have a direction of their own, and so an end of their own.
  if (style.textAlign === 'end') style.textAlign = sideOf('end')
  const isShare = style.width.endsWith('%')
  const share = Number.parseFloat(style.width)
  cell.classList.toggle('zov-share', isShare)
  Object.assign(cell.style, {
    // A long text beside it only takes the rest, unless that is less than half: then buttons would wrap.
    flex: isShare ? `${share > 50 ? share : 100 * share} 1 0px` : '',
    maxWidth: isShare ? style.width : '',
    marginInlineStart: style.textAlign === sideOf('end') ? 'auto' : '',
  })
}

/** A child whose style has changed is rendered again, such as a bar that is as wide as a task has progressed. */
const replacements = new MutationObserver(changes => {
  for (const { target } of changes) {
    if (target.firstChild instanceof HTMLElement) placeChild(target as HTMLElement)
  }
})
