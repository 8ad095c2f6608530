import { buildCssStyleString, LEGEND_PROBES, type StyleProbe } from '../drawing/style-probes.ts'

/** The classes that style the parts of a map. */
export const MAP_PROBES: readonly StyleProbe[] = [
  ...LEGEND_PROBES,
  {
    suffix: '_areaDiv',
    className: 'krom-area',
    toOptions: ({ borderBottomColor, borderBottomWidth }) => ({
      areaStyles: { area: { 'border-color': borderBottomColor, 'border-width': borderBottomWidth } },
    }),
  },
  {
    suffix: '_areaLayerDiv',
    className: 'krom-areaLayer',
    toOptions: style => ({
      areaLayerStyle: `${buildCssStyleString(style)}border-color: ${style.borderBottomColor};border-width: ${style.borderBottomWidth};`,
    }),
  },
  {
    suffix: '_markerDiv',
    className: 'krom-marker',
    toOptions: style => ({
      markerStyle: {
        'background-color': style.backgroundColor,
        opacity: style.opacity,
        textStyle: buildCssStyleString(style),
      },
    }),
  },
]
