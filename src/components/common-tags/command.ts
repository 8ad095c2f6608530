import $ from 'jquery'
import { nameRows } from '#el'
import {
  ActionEvent,
  acceptEvent,
  doNavigation,
  isValueTrue,
  nodeOf,
  processZovEvent,
  validate,
  withinRow,
  type ZovNode,
} from '#page'

/** Whether an action is in progress. Meanwhile the page's cover blocks taps, but not keys. */
let isActing = false

/**
 * Performs the action of a tapped control: validates the groups that it names, raises its action event and, if nothing
 * has failed, navigates by its outcome. Does nothing while another action is in progress, since the user would not
 * expect a delayed reaction.
 */
export function act(element: HTMLElement, node: ZovNode): void {
  if (isActing) return
  isActing = true
  const rest = () => {
    isActing = false
  }
  validate(element)
    .fail(rest)
    .done(() => {
      if (!acceptEvent()) return rest()
      processZovEvent(node, 'action', null, undefined, new ActionEvent())
        .fail(rest)
        .done((_isStored, isDone) => {
          const action = node.getTag().getAttribute('action')
          if (!isDone || action === undefined) return rest()
          doNavigation(nameRow(node, action)).finally(rest)
        })
    })
}

/** Replaces the variable of a row, whose method the action may name. The navigation does not know it. */
function nameRow(node: ZovNode, action: string): string {
  try {
    return withinRow(node, () => nameRows(action)) ?? action
  } catch {
    return action // The navigation reports invalid expressions.
  }
}

/** Makes a tap on a link or button perform its action. The elements around it do not receive the tap. */
export function actOnTap(element: HTMLElement, isInert: (node: ZovNode) => boolean): void {
  $(element).tap(function (event) {
    event.preventDefault()
    event.stopPropagation()
    // The element's node may have been replaced during the press.
    const node = nodeOf(this)!
    if (!isInert(node)) act(this, node)
  })
}

export function isDisabled(command: ZovNode): boolean {
  return isValueTrue(command.getAttribute('disabled'))
}
