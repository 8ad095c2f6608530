import $ from 'jquery'
import { createBlock, elementOf, type TypeHandler } from '#page'
import { type Component, Drawing, type Subject } from './drawing.ts'
import { createProbes } from './style-probes.ts'

const drawings = new WeakMap<HTMLElement, Drawing>()

/** A tag that shows itself and all below it in one drawing. */
export function drawnTag<Shown extends Component>(subject: Subject<Shown>): TypeHandler {
  return {
    drawsChildren: true,

    create(_node, id) {
      const root = createBlock('', ...createProbes(id, subject.probes))
      root.style.cssText = 'position: relative; width: 100%; height: 100%'
      root.role = 'img'
      return root
    },

    postDisplay(root, node) {
      const drawing = new Drawing(root, node, subject)
      drawings.set(root, drawing)
      // Layouts tell what they hold of a new size before anybody sees it.
      $(root).on('resize', () => drawing.draw())
      drawing.draw()
    },

    refresh(node, changes) {
      if (changes.hasChanged('inlineStyle') || changes.hasChanged('styleClass')) return false
      drawings.get(elementOf(node)!)!.refresh()
      return true
    },

    destroy([root]) {
      $(root!).off('resize')
      drawings.get(root!)?.destroy()
    },
  }
}
