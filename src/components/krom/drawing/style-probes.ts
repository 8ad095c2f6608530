import { createBlock, getComputedStyle } from '#page'
import { KroJSONUtils } from '#toolkit'

/**
 * An empty element inside a visualisation. Through its class, the style sheets of a page define how a part of the
 * drawing looks.
 */
export interface StyleProbe {
  /**
   * The end of the probe's id, after the id of the visualisation. If it is empty, the visualisation itself is the
   * probe.
   */
  suffix: string
  className: string
  /** Converts the style to options. */
  toOptions(style: CSSStyleDeclaration): object
}

/** Returns a probe for the font and the colour of a text. */
export function textProbe(
  suffix: string,
  className: string,
  toOptions: (style: string) => object,
): StyleProbe {
  return { suffix, className, toOptions: style => toOptions(buildCssStyleString(style)) }
}

/** The probes of a legend, for every visualisation that has one. */
export const LEGEND_PROBES: readonly StyleProbe[] = [
  {
    suffix: '_legendDiv',
    className: 'krom-legend',
    toOptions: style => ({
      legend: {
        backgroundColor: style.backgroundColor,
        ...(style.borderTopWidth !== '0px' && { borderColor: style.borderTopColor }),
        textStyle: buildCssStyleString(style),
      },
    }),
  },
  textProbe('_legendTitleDiv', 'krom-legendTitle', titleStyle => ({ legend: { titleStyle } })),
  textProbe('_legendSectionTitleDiv', 'krom-legendSectionTitle', sectionTitleStyle => ({
    legend: { sectionTitleStyle },
  })),
]

export function createProbes(id: string, probes: readonly StyleProbe[]): HTMLElement[] {
  return probes.flatMap(({ suffix, className }) => {
    if (!suffix) return []
    const element = createBlock(className)
    element.id = id + suffix
    element.hidden = true
    return element
  })
}

/** Returns the options that the style sheets define for a visualisation on the page. */
export function readProbes(visualisation: HTMLElement, probes: readonly StyleProbe[]): object {
  return probes.reduce((options: object, { suffix, toOptions }) => {
    const element = document.getElementById(visualisation.id + suffix)
    return element ? KroJSONUtils.merge(toOptions(getComputedStyle(element)), options) : options
  }, {})
}

/** Returns the style of a text in the format of the toolkit. */
export function buildCssStyleString(style: CSSStyleDeclaration): string {
  return ['font-family', 'font-size', 'font-weight', 'color']
    .map(name => `${name}: ${style.getPropertyValue(name)};`)
    .join('')
}
