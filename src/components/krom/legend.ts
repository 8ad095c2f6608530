import type { ChartLegendData, ChartLegendSection } from '#chart'
import type { ZovNode } from '#page'
import { type AttributeGroups, getAttributeFromGroup } from './attribute-groups.ts'
import { findAllParts, readGiven, readTexts } from './attributes.ts'

/** A drawing has a legend also without the tag, but not when the page hides that. */
export function readLegendOptions(legend: ZovNode | undefined): object {
  if (!legend) return {}
  if (!legend.isRendered()) return { position: 'none' }
  return readGiven(legend, 'position', 'scrolling', 'titleHalign', 'sectionTitleHalign')
}

/** The titles, and a section for each attribute group that the page wants explained. */
export function readLegendData(legend: ZovNode | undefined, groups: AttributeGroups): ChartLegendData {
  if (!legend) return {}
  const sections = findAllParts(legend, 'legendSection').flatMap(node => readSection(node, groups))
  return { ...readTexts(legend, 'title', 'referenceObjectTitle'), ...(sections.length && { sections }) }
}

/** Nothing for a source that no data item names. */
function readSection(node: ZovNode, groups: AttributeGroups): ChartLegendSection[] {
  const group = groups.get(String(node.getAttribute('source')))
  if (!group) return []
  const items = Array.from(group.items.values(), ({ value, label, valueIndex }) => ({
    id: value,
    text: label ?? value,
    color: getAttributeFromGroup('color', group, valueIndex),
    markerShape: getAttributeFromGroup('shape', group, valueIndex),
  }))
  return [{ title: node.getAttribute('title'), items }]
}
