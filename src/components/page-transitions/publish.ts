import { publish } from '#base'
import { findBodyPage, isRightToLeft, registerTransitionHandler } from '#page'
import * as pageTransitions from '#page-transitions'

const { slide, flip, fade } = pageTransitions

const DIRECTIONS = { '': 'left', Left: 'left', Right: 'right', Up: 'up', Down: 'down' } as const
const OPPOSITE = { left: 'right', right: 'left', up: 'down', down: 'up' } as const

for (const [suffix, direction] of Object.entries(DIRECTIONS)) {
  const directionOf = (isBack: boolean) => {
    // Without an explicit direction, a page enters from the side where lines of text end.
    const isMirrored = suffix === '' && isRightToLeft(document.body)
    return isBack === isMirrored ? direction : OPPOSITE[direction]
  }
  registerTransitionHandler(`slide${suffix}`, (current, next, isBack) =>
    slide(current, next, directionOf(isBack)),
  )
  registerTransitionHandler(`flip${suffix}`, async (current, next, isBack) => {
    // Adds perspective to the page.
    const body = findBodyPage()
    body.classList.add('transitioning')
    await flip(current, next, directionOf(isBack))
    body.classList.remove('transitioning')
  })
}
for (const name of ['fade', 'fadeIn', 'fadeOut']) registerTransitionHandler(name, fade)

publish('tavo.modules', { pageTransitions })
