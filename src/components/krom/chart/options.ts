import type { ChartOptions, ChartType, Partially } from '#chart'
import { modes, type ZovNode } from '#page'
import { KroJSONUtils } from '#toolkit'
import { findAllParts, findParts, readConverter, readGiven, readNumbers, readTexts } from '../attributes.ts'
import { readLegendOptions } from '../legend.ts'
import { readAxisOptions } from './axes.ts'
import { DefaultChartStyle } from './default-style.ts'

type Style = Partially<ChartOptions>

/** Returns the built-in style, combined with what the page defines for all its charts in a global record. */
function findStyle(type: ChartType | undefined): Style {
  const { CustomChartStyle } = globalThis as { CustomChartStyle?: Style }
  const style = KroJSONUtils.merge(CustomChartStyle, DefaultChartStyle) as Style
  return KroJSONUtils.merge(style, { chart: { type } })
}

/** Reads everything that a page defines about a chart's looks and behaviour, including texts and converters. */
export function readChartOptions(node: ZovNode, type?: ChartType): Style {
  const { titleHalign, footnoteHalign } = readGiven(node, 'titleHalign', 'footnoteHalign')
  const parts = findParts(node, 'legend', 'xAxis', 'yAxis', 'y2Axis')
  // A hidden one still has the settings that it had when it applied.
  const findFormat = (name: string) => findAllParts(node, name)[0]
  const options = {
    chart: {
      ...readGiven(node, 'emptyText', 'animationOnDisplay', 'animationOnDataChange', 'stack'),
      ...readBehavior(node),
    },
    title: titleHalign ? { hAlign: titleHalign } : {},
    footnote: footnoteHalign ? { hAlign: footnoteHalign } : {},
    legend: readLegendOptions(parts.legend),
    xAxis: readAxisOptions(parts.xAxis),
    yAxis: readAxisOptions(parts.yAxis),
    y2Axis: readAxisOptions(parts.y2Axis),
    styleDefaults: {
      ...readNumbers(node, 'animationDuration'),
      ...readGiven(node, 'animationIndicators', 'animationUpColor', 'animationDownColor', 'threeDEffect'),
      x1Format: readConverter(findFormat('xFormat')),
      y1Format: readConverter(findFormat('yFormat')),
      y2Format: readConverter(findFormat('y2Format')),
      zFormat: readConverter(findFormat('zFormat')),
      pieValueFormat: readConverter(findFormat('pieValueFormat')),
      sliceLabel: readSliceLabel(findFormat('sliceLabel')),
    },
  }
  return KroJSONUtils.merge(options, findStyle(type)) as Style
}

/** A preview does not react to the user. */
function readBehavior(node: ZovNode): Style['chart'] {
  if (modes.dtmode) {
    return { dataSelection: 'none', hideAndShowBehavior: 'none', rolloverBehavior: 'none', dataCursor: 'off' }
  }
  return readGiven(
    node,
    'dataSelection',
    'hideAndShowBehavior',
    'rolloverBehavior',
    'dataCursor',
    'dataCursorBehavior',
  )
}

function readSliceLabel(node: ZovNode | undefined): object {
  if (!node) return {}
  return { ...readTexts(node, 'position', 'textType', 'scaling', 'autoPrecision'), ...readConverter(node) }
}
