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
    // The value has to be read on its face.
    if (background) root.firstElementChild!.className += ` krom-dialGauge-background-${background}`
    return root
  },

  refresh(node, changes) {
    return !changes.hasChanged('background') && dial.refresh!(node, changes)
  },
}

/** A face or a needle of the page's own, or one that is built in. */
function findPart<Kind extends keyof Styles>(
  node: ZovNode,
  attribute: keyof typeof DEFAULT_DIAL_GAUGE_PROPERTIES,
  kind: Kind,
): Styles[Kind][string] {
  const { CustomDialGaugeStyle } = globalThis as { CustomDialGaugeStyle?: Partial<Styles> }
  const known = new Map(
    Object.entries({ ...DefaultDialGaugeStyle[kind], ...CustomDialGaugeStyle?.[kind] }),
  ) as Map<unknown, Styles[Kind][string]>
  const name = node.getAttribute(attribute)
  const part = known.get(name) ?? known.get(DEFAULT_DIAL_GAUGE_PROPERTIES[attribute])!
  if (part.images?.some(({ source }) => !source) && !incomplete.has(part)) {
    incomplete.add(part)
    log.error(`CustomDialGaugeStyle.${kind}.${name} has a picture without "source".`)
  }
  return part
}

/** The parts of the page's own that lack something, each of which is told once. */
const incomplete = new WeakSet<object>()
