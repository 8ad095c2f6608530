import { createBlock, readChoice, type TypeHandler } from '#page'

/** Aligns the labels and the controls of the fields inside it. */
export const panelFormLayout: TypeHandler = {
  create(node) {
    const labelPosition = readChoice(
      node.getAttribute('labelPosition'),
      'start',
      'end',
      'center',
      'topStart',
      'topCenter',
      'topEnd',
    )
    const fieldHalign = readChoice(node.getAttribute('fieldHalign'), 'end', 'start', 'center')
    const isOneRow = !labelPosition.startsWith('top')

    const body = createBlock('zov-panelFormLayout_body', ...node.renderSubNodes())
    if (isOneRow) {
      const [label, field] = readWidths(node.getAttribute('labelWidth'), node.getAttribute('fieldWidth'))
      body.prepend(createSizing(label, field))
      // Fields may be inside groups, which pass on the columns of the body.
      if (label || field) body.style.setProperty('--label-width', label ?? `calc(100% - ${field})`)
    }
    const root = createBlock(
      [
        'zov-scrollable',
        `zov-label-position-${labelPosition}`,
        `zov-field-halign-${fieldHalign}`,
        isOneRow ? 'zov-layout-one-row' : 'zov-layout-separate-rows',
      ].join(' '),
      body,
    )
    root.role = 'form'
    return root
  },
}

/** Creates the first row, which is invisible. Its empty cells define the widths of the columns. */
function createSizing(labelWidth = '', fieldWidth = ''): HTMLElement {
  const label = createBlock('field-label')
  const field = createBlock('field-value')
  label.style.width = labelWidth
  field.style.width = fieldWidth
  return createBlock('zov-panelFormLayout_sizing', label, field)
}

/** Two percentages are scaled to add up to 100. Otherwise only a single width in pixels is used. */
function readWidths(labelWidth: unknown, fieldWidth: unknown): [label?: string, field?: string] {
  const [label, field] = [readWidth(labelWidth), readWidth(fieldWidth)]
  if (label?.unit === '%' && field?.unit === '%') {
    const whole = label.number + field.number
    return whole > 0 ? [`${(100 * label.number) / whole}%`, `${(100 * field.number) / whole}%`] : []
  }
  if (label?.unit === 'px') return [`${label.number}px`]
  return field?.unit === 'px' ? [undefined, `${field.number}px`] : []
}

/** A number without a unit is in pixels. */
function readWidth(value: unknown): { number: number; unit: string } | undefined {
  const [, number, unit = 'px'] = /^(\d+(?:\.\d*)?)(%|px)?$/.exec(String(value)) ?? []
  return number === undefined ? undefined : { number: Number(number), unit }
}
