import { createBlock, elementOf, type TypeHandler, type ZovNode } from '#page'
import { type Component, Drawing, type Subject } from './drawing.ts'
import type { Fitted } from './fitting.ts'
import { createProbes } from './style-probes.ts'

/** Returns the type handler of a tag that shows itself and everything below it in one drawing. */
export function drawnTag<Shown extends Component>(subject: Subject<Shown>): TypeHandler {
  return {
    ...drawnBy((root, node) => {
      subject.listen?.(root, node)
      return new Drawing(root, node, subject)
    }),

    create(_node, id) {
      const root = createBlock('krom-drawing', ...createProbes(id, subject.probes))
      root.style.cssText = 'position: relative; width: 100%; height: 100%'
      root.role = 'img'
      root.tabIndex = subject.hasKeys ? 0 : -1
      return root
    },
  }
}

/** Shows a node and everything below it in the node's element. */
export interface NodeDrawing extends Fitted {
  /** Called when the node has changed. */
  refresh(): void
  /** Called when different styles may apply. */
  restyle?(): void
  destroy(): void
}

const drawings = new WeakMap<HTMLElement, NodeDrawing>()

/**
 * New drawings that have not been drawn yet. All of them are measured before the first one is drawn, because each
 * measurement after a change of the page costs the browser a layout.
 */
const fresh = new Set<NodeDrawing>()

/** Updates the drawing if the node is on the page. */
function redraw(node: ZovNode): void {
  const root = elementOf(node)
  if (root) drawings.get(root)?.refresh()
}

/** Returns the type handler of a tag that has a drawing for as long as its element is on the page. */
export function drawnBy(begin: (root: HTMLElement, node: ZovNode) => NodeDrawing): TypeHandler {
  return {
    drawsChildren: true,

    init(root, node) {
      const drawing = begin(root, node)
      drawings.set(root, drawing)
      fresh.add(drawing)
    },

    postDisplay(root) {
      for (const drawing of fresh) drawing.measure()
      fresh.clear()
      drawings.get(root)!.draw()
    },

    refresh(node, changes) {
      if (changes.hasChanged('inlineStyle') || changes.hasChanged('styleClass')) return false
      redraw(node)
      return true
    },

    restyle([root]) {
      drawings.get(root!)?.restyle?.()
    },

    destroy([root]) {
      drawings.get(root!)?.destroy()
    },
  }
}
