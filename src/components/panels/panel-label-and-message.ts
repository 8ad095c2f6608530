import { createField, getLabelId } from '#common-tags'
import { applyRequiredMarker, type TypeHandler } from '#page'

/** Shows any content with a label, aligned like a field. */
export const panelLabelAndMessage: TypeHandler = {
  create(node) {
    const field = createField(node)
    field.fieldRoot.role = 'contentinfo'
    field.fieldRoot.setAttribute('aria-labelledby', getLabelId(node))
    field.fieldValue.append(...node.renderSubNodes())
    applyRequiredMarker(node, field)
    return field.fieldRoot
  },
}
