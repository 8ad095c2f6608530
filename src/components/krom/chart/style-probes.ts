import { LEGEND_PROBES, type StyleProbe, textProbe } from '../drawing/style-probes.ts'

const axisTitle = (axis: string, name: string) =>
  textProbe(`_${axis}TitleDiv`, `krom-chart${name}Title`, titleStyle => ({ [axis]: { titleStyle } }))

const tickLabel = (axis: string, name: string) =>
  textProbe(`_${axis}TickLabelDiv`, `krom-chart${name}TickLabel`, style => ({
    [axis]: { tickLabel: { style } },
  }))

/** The classes that style the parts of a chart. */
export const CHART_PROBES: readonly StyleProbe[] = [
  {
    suffix: '',
    className: '',
    toOptions: ({ backgroundColor }) => ({ plotArea: { backgroundColor } }),
  },
  textProbe('_titleDiv', 'krom-chartTitle', style => ({ title: { style } })),
  textProbe('_subtitleDiv', 'krom-chartSubtitle', style => ({ subtitle: { style } })),
  textProbe('_footnoteDiv', 'krom-chartFootnote', style => ({ footnote: { style } })),
  {
    suffix: '_titleSeparatorDiv',
    className: 'krom-chartTitleSeparator',
    toOptions: ({ visibility, borderTopColor, borderBottomColor }) => ({
      titleSeparator: {
        rendered: visibility === 'visible',
        upperColor: borderTopColor,
        lowerColor: borderBottomColor,
      },
    }),
  },
  ...LEGEND_PROBES,
  axisTitle('xAxis', 'XAxis'),
  axisTitle('yAxis', 'YAxis'),
  axisTitle('y2Axis', 'Y2Axis'),
  tickLabel('xAxis', 'XAxis'),
  tickLabel('yAxis', 'YAxis'),
  tickLabel('y2Axis', 'Y2Axis'),
  textProbe('_pieLabelDiv', 'krom-chartPieLabel', pieLabelStyle => ({ styleDefaults: { pieLabelStyle } })),
  textProbe('_sliceLabelDiv', 'krom-chartSliceLabel', style => ({
    styleDefaults: { sliceLabel: { style } },
  })),
]
