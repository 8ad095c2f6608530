import { createBlock, elementOf, type TypeHandler, type ZovNode } from '#page'
import { type Component, Drawing, type Subject } from './drawing.ts'
import type { Fitted } from './fitting.ts'
import { createProbes } from './style-probes.ts'

/** A tag that shows itself and all below it in one drawing. */
export function drawnTag<Shown extends Component>(subject: Subject<Shown>): TypeHandler {
  return {
    ...drawnBy((root, node) => {
      subject.listen?.(root, node)
      return new Drawing(root, node, subject)
    }),

    create(_node, id) {
      const root = createBlock('', ...createProbes(id, subject.probes))
      root.style.cssText = 'position: relative; width: 100%; height: 100%'
      root.role = 'img'
      root.tabIndex = subject.hasKeys ? 0 : -1
      return root
    },
  }
}

/** What shows a node and all below it in its element. */
export interface NodeDrawing extends Fitted {
  /** The node has changed. */
  refresh(): void
  /** Style sheets may say something else. */
  restyle?(): void
  destroy(): void
}

const drawings = new WeakMap<HTMLElement, NodeDrawing>()

/**
 * Those that have come together and not been drawn yet. All are measured before the first of them draws: each look at a
 * page that has changed costs the browser a layout.
 */
const fresh = new Set<NodeDrawing>()

/** Shows what the node has now, if that is on the page. */
function redraw(node: ZovNode): void {
  const root = elementOf(node)
  if (root) drawings.get(root)?.refresh()
}

/** Keeps a drawing in a tag's element as long as that is on the page. */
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
