import $ from 'jquery'
import { pauseUIChanges, processDestroy, removeZovDomNode, resumeUIChanges, type ZovNode } from '#page'
import { type Direction, flip, slide } from '#page-transitions'

const MOTION = /^(slide|flip)(left|right|up|down)$/

/** Replaces the current item, with the animation that the next item or its splitter specifies. */
export async function changeItem(
  root: HTMLElement,
  content: HTMLElement,
  next: JQuery,
  animation: string,
): Promise<void> {
  const current = $(content).children('.current')
  // Anything that the user does in it from now on would be lost.
  current.prop('inert', true)
  // The next item starts at its top, while the old one stays where it is.
  current.css('top', -content.scrollTop)
  content.scrollTop = 0
  next.removeClass('current').addClass('new').appendTo(content)
  // Components that draw themselves to fit their container had no size until now.
  next.children(':only-child')[0]?.dispatchEvent(new Event('resize', { bubbles: true }))

  root.classList.add('changingSelectedItem')
  const [, motion, direction] = MOTION.exec(animation.toLowerCase()) ?? []
  if (motion) {
    pauseUIChanges()
    // Closes the popups that belong to the item, as the motion ends by removing it. The rest stays as it looks: maps
    // would disappear at once.
    processDestroy(current.find('.popup-holder'))
    content.classList.toggle('transitioning', motion === 'flip')
    await (motion === 'flip' ? flip : slide)(current, next, direction as Direction)
    content.classList.remove('transitioning')
  }
  next.removeClass('new').addClass('current')
  for (const item of $(content).children().not(next)) removeZovDomNode(item)
  root.classList.remove('changingSelectedItem')
  if (motion) resumeUIChanges()
}

export function readAnimation(splitter: ZovNode, item: ZovNode): string {
  return String(item.getAttribute('animation') ?? splitter.getAttribute('animation') ?? '')
}
