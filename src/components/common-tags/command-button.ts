import $ from 'jquery'
import {
  addCSSClassName,
  addOrRemoveCSSClassName,
  buildRelativePath,
  getTextValue,
  type TypeHandler,
} from '#page'
import { actOnTap, isDisabled } from './command.ts'

/** Raises an action, then goes where the outcome leads. */
export const commandButton: TypeHandler = {
  create(node) {
    const root = document.createElement('div')
    const label = document.createElement('label')
    label.className = 'zov-commandButton-label'
    label.textContent = getTextValue(node.getAttribute('text'))
    root.role = 'button'
    root.tabIndex = 0
    root.append(label)
    return root
  },

  init(root, node) {
    const isNormal = root.classList.contains('zov-commandButton-normal')
    if (node.getTag().getAttribute('action') === '__back' && !isNormal) {
      addCSSClassName(root, 'zov-commandButton-back')
    }
    if (!getTextValue(node.getAttribute('text'))) addCSSClassName(root, 'zov-label-no-text')
    const icon = getTextValue(node.getAttribute('icon'))
    if (icon) addIcon(root, icon, node.getAttribute('iconPosition'))
    actOnTap(root, isDisabled)
    if (isDisabled(node)) root.ariaDisabled = 'true'
    else showPresses(root)
  },
}

function addIcon(root: HTMLElement, icon: string, position: unknown): void {
  addCSSClassName(root, `zov-iconPosition-${position === 'trailing' ? 'trailing' : 'leading'}`)
  // Other texts name what the style sheet draws.
  if (!icon.includes('.')) return
  const image = document.createElement('img')
  image.className = 'zov-commandButton-icon'
  image.src = buildRelativePath(icon)
  image.alt = ''
  root.prepend(image)
}

function showPresses(root: HTMLElement): void {
  const show = (isPressed: boolean) => () => {
    addOrRemoveCSSClassName(isPressed, root, 'zov-selected')
    root.ariaPressed = String(isPressed)
  }
  $(root).on({
    pointerdown: show(true),
    'pointerup pointercancel pointerleave': show(false),
  })
}
