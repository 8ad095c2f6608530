import { modes, type TypeHandler, type ZovNode } from '#page'
import { KroJSONUtils } from '#toolkit'
import { readDescription, readFlags, readGiven, readNumbers, readTexts } from '../attributes.ts'
import { drawnTag } from '../drawing/drawn-tag.ts'
import { readReferenceObjects } from './axes.ts'
import { convertDate } from './data-items.ts'
import { DEFAULT_SPARK_DATA, DEFAULT_SPARK_OPTIONS } from './example-data.ts'
import { chartNodes, findStamped } from './rows.ts'

/** A small chart without axes that shows a trend, for example in a line of text. It does not react to taps. */
export const sparkChart: TypeHandler = {
  ...chartNodes,
  ...drawnTag({
    component: 'KroSparkChart',
    standardSize: { width: 300, height: 100 },
    probes: [],
    needsAll: () => true,
    read: node => ({
      options: readOptions(node),
      data: readData(node),
      name: readDescription(node),
    }),
  }),
}

function readOptions(node: ZovNode): object {
  const { CustomChartStyle } = globalThis as { CustomChartStyle?: object }
  const options = {
    ...(modes.dtmode && DEFAULT_SPARK_OPTIONS),
    ...readGiven(node, 'type', 'color', 'firstColor', 'lastColor', 'highColor', 'lowColor', 'emptyText'),
    ...readGiven(node, 'animationOnDisplay', 'animationOnDataChange'),
    ...readNumbers(node, 'animationDuration'),
  }
  return KroJSONUtils.merge(options, CustomChartStyle)
}

function readData(node: ZovNode): object {
  const items = modes.dtmode ? DEFAULT_SPARK_DATA : sortByDate(findStamped(node, 'dataStamp').map(readItem))
  return {
    ...node.getAttribute('data'),
    ...(!modes.dtmode && readTexts(node, 'timeAxisType')),
    ...((node.isAttributeDefined('value') || modes.dtmode) && { items }),
    ...(items.some(item => typeof item === 'object' && 'date' in item) && { timeAxisType: 'enabled' }),
    referenceObjects: readReferenceObjects(node),
    tooltip: readDescription(node),
  }
}

/** The line connects the items in the order of the list. Without sorting, it could run back in time. */
function sortByDate(items: SparkItem[]): SparkItem[] {
  return items.toSorted((one, other) => (one.date ?? 0) - (other.date ?? 0))
}

interface SparkItem {
  date?: number
}

function readItem(node: ZovNode): SparkItem {
  const { date, ...looks } = readTexts(node, 'date', 'color')
  return {
    ...looks,
    ...readNumbers(node, 'value', 'floatValue'),
    ...readFlags(node, 'markerDisplayed'),
    ...(date !== undefined && { date: convertDate(date) }),
  }
}
