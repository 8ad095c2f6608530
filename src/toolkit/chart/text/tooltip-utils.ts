import { KroChartTextUtils } from '#axis'
import { type KroDisplayable, KroNumberText, KroObj } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { type DataItemRecord, type ReferenceObject, recordOf } from '../data/chart-data.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartRefObjUtils } from '../data/reference-objects.ts'
import type { KroChartAxis } from '../layout/chart-axis.ts'
import type { ValueFormat } from '../options/chart-options.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'

/** Builds the tooltips of data items and reference objects, one fact per line. */
export const KroChartTooltipUtils = {
  hasDatatips(chart: KroChartImpl): boolean {
    const { seriesTooltipType, groupTooltipType, valueTooltipType } = chart.getOptions().styleDefaults
    return [seriesTooltipType, groupTooltipType, valueTooltipType].some(type => type !== 'none')
  },

  getDatatipColor(chart: KroChartImpl, seriesIndex: number, groupIndex: number): string {
    return KroChartStyleUtils.getColor(chart, seriesIndex, groupIndex)
  },

  /** Returns null for anything but a data item, such as a whole line. */
  getDatatip(
    _target: KroDisplayable | null,
    chart: KroChartImpl,
    seriesIndex: number,
    groupIndex: number,
  ): string | null {
    if (seriesIndex < 0 || groupIndex < 0) return null
    const item = recordOf(KroChartDataUtils.getDataItem(chart, seriesIndex, groupIndex)) ?? {}
    if (item.tooltip) return item.tooltip

    const { seriesTooltipType, groupTooltipType, valueTooltipType } = chart.getOptions().styleDefaults
    const lines: string[] = []
    if (seriesTooltipType !== 'none') {
      const label = KroChartDataUtils.getSeriesLabel(chart, seriesIndex)
      if (label) lines.push(chart.getText('LABEL_SERIES', label))
    }
    if (groupTooltipType !== 'none') {
      const label = groupLabel(chart, item, groupIndex)
      if (label) lines.push(chart.getText('LABEL_GROUP', label))
    }
    if (valueTooltipType !== 'none') lines.push(...valueLines(chart, item, seriesIndex, groupIndex))
    return lines.join('\n')
  },

  getRefObjTooltip(
    chart: KroChartImpl,
    refObj: ReferenceObject,
    axis?: Pick<KroChartAxis, 'formatLabel'>,
  ): string {
    if (refObj.tooltip) return refObj.tooltip
    const lines = refObj.text ? [refObj.text] : []
    const addLine = (label: ValueLabel, value: number | undefined) => {
      const time = value == null ? undefined : axis?.formatLabel(Number(value))
      lines.push(...(time ? [chart.getText(label, time)] : valueLine(chart, label, value)))
    }
    if (KroChartRefObjUtils.getType(refObj) === 'line') addLine('LABEL_VALUE', refObj.lineValue)
    else {
      addLine('LABEL_LOW', refObj.lowValue)
      addLine('LABEL_HIGH', refObj.highValue)
    }
    return lines.join('\n')
  },
}
KroObj.createSubclass(KroChartTooltipUtils, KroObj, 'KroChartTooltipUtils')

type ValueLabel = 'LABEL_VALUE' | 'LABEL_X' | 'LABEL_Y' | 'LABEL_Z' | 'LABEL_LOW' | 'LABEL_HIGH'

function groupLabel(chart: KroChartImpl, item: DataItemRecord, groupIndex: number): string | undefined {
  if (!KroChartDataUtils.hasTimeAxis(chart)) {
    const label = KroChartDataUtils.getGroupLabel(chart, groupIndex)
    return label === null ? undefined : KroNumberText.writeName(label)
  }
  return item.x == null ? undefined : chart.xAxis?.formatLabel(item.x)
}

function valueLines(
  chart: KroChartImpl,
  item: DataItemRecord,
  seriesIndex: number,
  groupIndex: number,
): string[] {
  const { x1Format, y1Format, y2Format, zFormat, pieValueFormat } = chart.getOptions().styleDefaults
  const value = KroChartDataUtils.getValue(chart, seriesIndex, groupIndex)
  switch (chart.getType()) {
    case 'scatter':
    case 'bubble':
      return [
        ...valueLine(chart, 'LABEL_X', item.x, x1Format),
        ...valueLine(chart, 'LABEL_Y', item.y, y1Format),
        ...(chart.getType() === 'bubble' ? valueLine(chart, 'LABEL_Z', item.z, zFormat) : []),
      ]
    case 'pie':
      return valueLine(chart, 'LABEL_VALUE', value, pieValueFormat)
    default: {
      const format = KroChartDataUtils.isAssignedToY2(chart, seriesIndex) ? y2Format : y1Format
      return valueLine(chart, 'LABEL_VALUE', value, format)
    }
  }
}

/** Returns no line when there is no value. */
function valueLine(
  chart: KroChartImpl,
  label: ValueLabel,
  value: number | null | undefined,
  format?: ValueFormat,
): string[] {
  if (value == null) return []
  const converter = KroChartTextUtils.usableConverter(format?.converter)
  const shown = converter ? converter.getAsString(value) : KroNumberText.writePlain(value)
  return [chart.getText(label, KroChartTextUtils.keepSign(shown, value))]
}
