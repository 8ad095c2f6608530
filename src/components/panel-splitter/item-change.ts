import $ from 'jquery'
import { pauseUIChanges, removeZovDomNode, resumeUIChanges, type ZovNode } from '#page'
import { type Direction, flip, slide } from '#page-transitions'

const MOTION = /^(slide|flip)(left|right|up|down)$/

/** Puts an item in the place of the one on screen, with the animation that the item or its splitter names. */
export async function changeItem(
  root: HTMLElement,
  content: HTMLElement,
  next: JQuery,
  animation: string,
): Promise<void> {
  const current = $(content).children('.current')
  // The next item begins at its top, while the leaving one stays where it is.
  current.css('top', -content.scrollTop)
  content.scrollTop = 0
  next.removeClass('current').addClass('new').appendTo(content)
  // What draws itself to the size of its place has none before.
  next.children(':only-child')[0]?.dispatchEvent(new Event('resize', { bubbles: true }))

  root.classList.add('changingSelectedItem')
  const [, motion, direction] = MOTION.exec(animation.toLowerCase()) ?? []
  if (motion) {
    pauseUIChanges()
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
