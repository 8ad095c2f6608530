import type { ChartLegendData, ChartLegendSection } from '#chart'
import type { ZovNode } from '#page'
import { type AttributeGroups, getAttributeFromGroup } from './attribute-groups.ts'
import { findAllParts, readGiven, readTexts, toName } from './attributes.ts'

/** Returns the legend's options. A drawing has a legend even without the tag, but not if the page hides the tag. */
export function readLegendOptions(legend: ZovNode | undefined): object {
  if (!legend) return {}
  if (!legend.isRendered()) return { position: 'none' }
  return readGiven(legend, 'position', 'scrolling', 'titleHalign', 'sectionTitleHalign')
}

/** Returns the titles, and a section for each attribute group that the page wants to explain. */
export function readLegendData(legend: ZovNode | undefined, groups: AttributeGroups): ChartLegendData {
  if (!legend) return {}
  const sections = findAllParts(legend, 'legendSection').flatMap(node => readSection(node, groups))
  return { ...readTexts(legend, 'title', 'referenceObjectTitle'), ...(sections.length && { sections }) }
}

/** Returns nothing if no data item names the section's source. */
function readSection(node: ZovNode, groups: AttributeGroups): ChartLegendSection[] {
  const group = groups.get(String(node.getAttribute('source')))
  if (!group) return []
  const items = Array.from(group.items.values(), ({ value, label, valueIndex }) => ({
    id: value,
    text: toName(label ?? value),
    color: getAttributeFromGroup('color', group, valueIndex),
    markerShape: getAttributeFromGroup('shape', group, valueIndex),
  }))
  return [{ title: node.getAttribute('title'), items }]
}
