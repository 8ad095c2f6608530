import { log, type TypeHandler, type ZovNode } from '#page'
import { DEFAULT_DIAL_GAUGE_PROPERTIES, DefaultDialGaugeStyle } from './dial-styles.ts'
import { gaugeTag } from './gauge-tag.ts'

type Styles = typeof DefaultDialGaugeStyle

const dial = gaugeTag('KroDialGauge', { width: 150, height: 150 }, node => ({
  background: findPart(node, 'background', 'backgrounds'),
  indicator: findPart(node, 'indicator', 'indicators'),
}))

/** A needle over the picture of a dial. */
export const dialGauge: TypeHandler = {
  ...dial,

  create(node, id) {
    const root = dial.create!(node, id) as HTMLElement
    const background = node.getAttribute('background')
    // The class sets the colour of the label, so that the value is readable on this background.
    if (background) root.firstElementChild!.className += ` krom-dialGauge-background-${background}`
    return root
  },

  refresh(node, changes) {
    return !changes.hasChanged('background') && dial.refresh!(node, changes)
  },
}

/** Returns a background or an indicator from the page's own styles, or else a built-in one. */
function findPart<Kind extends keyof Styles>(
  node: ZovNode,
  attribute: keyof typeof DEFAULT_DIAL_GAUGE_PROPERTIES,
  kind: Kind,
): Styles[Kind][string] {
  const { CustomDialGaugeStyle } = globalThis as { CustomDialGaugeStyle?: Partial<Styles> }
  const known = new Map(
    Object.entries({ ...DefaultDialGaugeStyle[kind], ...CustomDialGaugeStyle?.[kind] }),
  ) as Map<unknown, Styles[Kind][string]>
  const name = node.getAttribute(attribute) || (attribute === 'indicator' && findNeedle(node))
  const part = known.get(name) ?? known.get(DEFAULT_DIAL_GAUGE_PROPERTIES[attribute])!
  if (part.images?.some(({ source }) => !source) && !incomplete.has(part)) {
    incomplete.add(part)
    log.error(`CustomDialGaugeStyle.${kind}.${name} has a picture without "source".`)
  }
  return part
}

/** Returns the needle that belongs to a background. The default one would be black on black, or cover the value. */
function findNeedle(node: ZovNode): string {
  return String(node.getAttribute('background')).replace(/^(circle|dome|rectangle)/, 'needle')
}

/** Custom parts with something missing, each of which is reported only once. */
const incomplete = new WeakSet<object>()
