import { readText } from '#base'
import { buildRelativePath, createElement, type TypeHandler } from '#page'

/** Shows the source of the first chart or gauge in a page document, for pages that teach how to write them. */
export const sourceViewer: TypeHandler = {
  create(node) {
    const area = createElement('textarea', '')
    Object.assign(area, { readOnly: true, wrap: 'off', cols: 60, rows: 30 })
    area.style.cssText = 'width: 100%; height: 100%'
    const path = node.getAttribute('src')
    if (path) readText(buildRelativePath(path)).done(source => (area.value = findExample(source)))
    return area
  },
}

const CHART = /(?:area|bar|bubble|combo|horizontalBar|line|pie|scatter|spark)Chart[\s\S]*?Chart>/
const GAUGES = /(?:led|statusMeter)Gauge[\s\S]*Gauge>/
const EXAMPLE = new RegExp(`\\s*<krom:(?:${CHART.source}|${GAUGES.source})`)

/**
 * Returns a chart, or all gauges with everything between them, with the indentation of the first line. If there are
 * none, returns the whole source.
 */
function findExample(source: string): string {
  return EXAMPLE.exec(source)?.[0] ?? source
}
