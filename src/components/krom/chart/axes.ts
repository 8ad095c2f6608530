import type { ChartAxisData, ReferenceObject } from '#chart'
import { isValueFalse, type ZovNode, ZovNodeStates } from '#page'
import {
  findAllParts,
  findParts,
  readConverter,
  readDescription,
  readFlags,
  readGiven,
  readNumbers,
  readTexts,
  toName,
  toNumber,
} from '../attributes.ts'
import { convertDate } from './data-items.ts'

export function readAxisOptions(axis: ZovNode | undefined): object {
  if (!axis || isHidden(axis)) return {}
  const { axisMinValue, axisMaxValue, ...increments } = readNumbers(
    axis,
    'axisMinValue',
    'axisMaxValue',
    'majorIncrement',
    'minorIncrement',
  )
  const { tickLabel, axisLine, majorTick, minorTick } = findParts(
    axis,
    'tickLabel',
    'axisLine',
    'majorTick',
    'minorTick',
  )
  const alignTickMarks = axis.getAttribute('alignTickMarks')
  return {
    ...increments,
    ...(axisMinValue !== undefined && { minValue: axisMinValue }),
    ...(axisMaxValue !== undefined && { maxValue: axisMaxValue }),
    ...readGiven(axis, 'scaledFromBaseline', 'timeRangeMode'),
    ...(alignTickMarks !== undefined && { alignTickMarks: !isValueFalse(alignTickMarks) }),
    ...(tickLabel && { tickLabel: readTickLabel(tickLabel) }),
    ...(axisLine && { axisLine: readLine(axisLine) }),
    ...(majorTick && { majorTick: readLine(majorTick) }),
    ...(minorTick && { minorTick: readLine(minorTick) }),
  }
}

/** Whether the page hides the tag of an axis. The chart then has the axis that it would have without the tag. */
function isHidden(axis: ZovNode): boolean {
  return axis.getState() === ZovNodeStates.UNRENDERED
}

function readTickLabel(node: ZovNode): object {
  return {
    ...readGiven(node, 'autoPrecision', 'scaling'),
    ...readFlags(node, 'rendered'),
    ...readConverter(node),
  }
}

function readLine(node: ZovNode): object {
  return {
    ...readGiven(node, 'lineColor'),
    ...readNumbers(node, 'lineWidth'),
    ...readFlags(node, 'rendered'),
  }
}

export function readAxisData(axis: ZovNode): ChartAxisData {
  if (isHidden(axis)) return {}
  return { ...readTexts(axis, 'title'), referenceObjects: readReferenceObjects(axis) }
}

/** Returns the lines and areas that mark values on an axis. */
export function readReferenceObjects(owner: ZovNode): ReferenceObject[] {
  return findAllParts(owner, 'referenceObject').map(node => {
    const texts = readTexts(node, 'type', 'location', 'color', 'lineStyle', 'displayInLegend')
    const { lineValue, lowValue, highValue } = readGiven(node, 'lineValue', 'lowValue', 'highValue')
    return {
      ...texts,
      ...readNumbers(node, 'lineWidth'),
      lineValue: toAxisValue(lineValue),
      lowValue: toAxisValue(lowValue),
      highValue: toAxisValue(highValue),
      text: toName(node.getAttribute('text')),
      tooltip: readDescription(node),
    }
  })
}

/** Converts a number, or a date for a time axis. The text "2026" is a number. */
function toAxisValue(value: unknown): number | undefined {
  return toNumber(value) ?? toNumber(convertDate(value))
}
