import $ from 'jquery'
import { ActionEvent, acceptEvent, doNavigation, processZovEvent, validate, type ZovNode } from '#page'

/**
 * Has a tap on a control act: when the groups that it names are valid, it raises an action, then goes where the
 * outcome leads. Taps in the meantime do nothing.
 */
export function actOnTap(element: HTMLElement, node: ZovNode, isInert: () => boolean): void {
  let isActing = false
  const rest = () => {
    isActing = false
  }
  $(element).tap(event => {
    event.preventDefault()
    event.stopPropagation()
    if (isActing || isInert()) return
    isActing = true
    validate(element)
      .fail(rest)
      .done(() => {
        if (!acceptEvent()) return rest()
        processZovEvent(node, 'action', null, undefined, new ActionEvent()).always(() => {
          rest()
          const outcome = node.getTag().getAttribute('action')
          if (outcome !== undefined) doNavigation(outcome)
        })
      })
  })
}
