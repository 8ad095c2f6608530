import {
  addCSSClassName,
  addOrRemoveCSSClassName,
  buildRelativePath,
  createButton,
  createElement,
  getTextValue,
  type TypeHandler,
  watchPress,
} from '#page'
import { actOnTap, isDisabled } from './command.ts'
import { markSigns } from './signs.ts'

/** A button that raises an action event, then navigates by the outcome. */
export const commandButton: TypeHandler = {
  create(node) {
    const text = getTextValue(node.getAttribute('text'))
    return createButton('', markSigns(createElement('label', 'zov-commandButton-label', text)))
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
    else
      watchPress(root, isPressed => {
        addOrRemoveCSSClassName(isPressed, root, 'zov-selected')
        root.ariaPressed = String(isPressed)
      })
  },
}

function addIcon(root: HTMLElement, icon: string, position: unknown): void {
  addCSSClassName(root, `zov-iconPosition-${position === 'trailing' ? 'trailing' : 'leading'}`)
  // An icon without a file extension is the name of one that the style sheet draws.
  if (!icon.includes('.')) return
  const image = createElement('img', 'zov-commandButton-icon')
  image.src = buildRelativePath(icon)
  image.alt = ''
  root.prepend(image)
}
