import { getPageRootNode } from '../node/page-root.ts'
import { VisitContext, VisitResult } from '../node/visiting.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { runAlone } from './critical-section.ts'
import { updateNodes } from './update-nodes.ts'

const findTimeZone = () => new Intl.DateTimeFormat().resolvedOptions().timeZone

let timeZone = findTimeZone()

/** The user has travelled with the application in the background: its dates read as they do where he is now. */
document.addEventListener('visibilitychange', () => {
  if (document.hidden || findTimeZone() === timeZone) return
  timeZone = findTimeZone()
  runAlone(showValuesAnew)
})

/** Any value may be a date, or a text with one in it. */
function showValuesAnew(): void {
  const nodes = new Map<ZovNode, Set<string>>()
  getPageRootNode()?.visit(new VisitContext(), (_context, node) => {
    const { evaluated, converterTag } = node.getTag()
    // A converter may write the name of the zone.
    const names = [...evaluated.keys(), ...(converterTag ? ['converter_pattern'] : [])]
    if (names.length > 0) nodes.set(node, new Set(names))
    return VisitResult.ACCEPT
  })
  updateNodes(nodes)
}
