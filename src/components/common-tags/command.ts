import $ from 'jquery'
import {
  ActionEvent,
  acceptEvent,
  doNavigation,
  isValueTrue,
  nodeOf,
  processZovEvent,
  validate,
  type ZovNode,
} from '#page'

/** Whether an action is under way. The cover keeps fingers away meanwhile, but no keys. */
let isActing = false

/**
 * Does what a tapped control is for: when the groups that it names are valid, raises its action, and when nothing of that
 * has failed, goes where its outcome leads. Does nothing while another action is not over: it would come out of the blue.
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
          const outcome = node.getTag().getAttribute('action')
          if (isDone && outcome !== undefined) doNavigation(outcome).finally(rest)
          else rest()
        })
    })
}

/** Has a tap on a link or button act, and on nothing around it. */
export function actOnTap(element: HTMLElement, isInert: (node: ZovNode) => boolean): void {
  $(element).tap(function (event) {
    event.preventDefault()
    event.stopPropagation()
    // During the press another node may have taken the place of the element's first one.
    const node = nodeOf(this)!
    if (!isInert(node)) act(this, node)
  })
}

export function isDisabled(command: ZovNode): boolean {
  return isValueTrue(command.getAttribute('disabled'))
}
