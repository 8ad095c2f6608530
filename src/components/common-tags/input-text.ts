import {
  getTextValue,
  processZovEvent,
  registerInputValue,
  type TypeHandler,
  ValueChangeEvent,
  type ZovNode,
} from '#page'

/** A field for a text, which reaches the model when the user leaves the field. */
export const inputText: TypeHandler = {
  createChildrenNodes(node) {
    registerInputValue(node, 'value')
    return false
  },

  create(node, id) {
    const root = document.createElement('label')
    const input = document.createElement('input')
    input.id = `${id}__inputElement`
    input.value = getTextValue(node.getAttribute('value'))
    input.addEventListener('change', () => report(node, input.value))
    root.append(getTextValue(node.getAttribute('label')), input)
    return root
  },

  refresh(node, changes) {
    if (!changes.hasChanged('value') || changes.getSize() > 1) return false
    const input = document.getElementById(`${node.getId()}__inputElement`) as HTMLInputElement
    input.value = getTextValue(node.getAttribute('value'))
    return true
  },
}

function report(node: ZovNode, text: string): void {
  const before = node.getAttribute('value')
  node.setAttributeResolvedValue('value', text)
  processZovEvent(node, 'valueChange', 'value', text, new ValueChangeEvent(before, text))
}
