import $ from 'jquery'
import {
  ActionEvent,
  acceptEvent,
  doNavigation,
  getTextValue,
  processZovEvent,
  type TypeHandler,
} from '#page'

/** Raises an action, then goes where the outcome leads. */
export const commandButton: TypeHandler = {
  create(node) {
    const root = document.createElement('div')
    const label = document.createElement('span')
    label.className = 'zov-commandButton-label'
    label.textContent = getTextValue(node.getAttribute('text'))
    root.role = 'button'
    root.tabIndex = 0
    root.append(label)
    $(root).tap(() => {
      if (!acceptEvent()) return
      const outcome = node.getTag().getAttribute('action')
      processZovEvent(node, 'action', null, null, new ActionEvent()).always(() => {
        if (outcome !== undefined) doNavigation(outcome)
      })
    })
    return root
  },
}
