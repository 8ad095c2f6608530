import { createBlock, readChoice, type TypeHandler } from '#page'

/** Lines up the labels and the controls of the fields in it. */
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
    if (isOneRow) body.prepend(createSizing(node.getAttribute('labelWidth'), node.getAttribute('fieldWidth')))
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

/** The first row, whose empty cells give their widths to the columns. */
function createSizing(labelWidth: unknown, fieldWidth: unknown): HTMLElement {
  const label = createBlock('field-label')
  const field = createBlock('field-value')
  const [ofLabel, ofField] = [readWidth(labelWidth), readWidth(fieldWidth)]
  if (ofLabel?.unit === '%' && ofField?.unit === '%') {
    const whole = ofLabel.number + ofField.number
    label.style.width = `${(100 * ofLabel.number) / whole}%`
    field.style.width = `${(100 * ofField.number) / whole}%`
  } else if (ofLabel?.unit === 'px') label.style.width = `${ofLabel.number}px`
  else if (ofField?.unit === 'px') field.style.width = `${ofField.number}px`
  return createBlock('zov-panelFormLayout_sizing', label, field)
}

/** A number alone means pixels. */
function readWidth(value: unknown): { number: number; unit: string } | undefined {
  const [, number, unit = 'px'] = /^(\d+\.?\d*)(%|px)?$/.exec(String(value)) ?? []
  return number === undefined ? undefined : { number: Number(number), unit }
}
