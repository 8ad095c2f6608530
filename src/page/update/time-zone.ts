import { getPageRootNode } from '../node/page-root.ts'
import { VisitContext, VisitResult } from '../node/visiting.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { runAlone } from './critical-section.ts'
import { updateNodes } from './update-nodes.ts'

const findTimeZone = () => new Intl.DateTimeFormat().resolvedOptions().timeZone

let timeZone = findTimeZone()

/** Shows dates in the new local time when the user returns to the application in another time zone. */
document.addEventListener('visibilitychange', () => {
  if (document.hidden || findTimeZone() === timeZone) return
  timeZone = findTimeZone()
  runAlone(showValuesAnew)
})

/** Reads all values again, as any of them may be a date, or a text that contains one. */
function showValuesAnew(): void {
  const nodes = new Map<ZovNode, Set<string>>()
  getPageRootNode()?.visit(new VisitContext(), (_context, node) => {
    const { evaluated, converterTag } = node.getTag()
    // A converter may write the name of the time zone.
    const names = [...evaluated.keys(), ...(converterTag ? ['converter_pattern'] : [])]
    if (names.length > 0) nodes.set(node, new Set(names))
    return VisitResult.ACCEPT
  })
  updateNodes(nodes)
}
