import {
  KroContainer,
  type KroContext,
  type KroCSSStyle,
  type KroDisplayable,
  type KroEventManager,
  KroLayoutUtils,
  KroLinearGradientFill,
  KroObj,
  KroRect,
  KroSimpleObjPeer,
  KroSolidFill,
  KroSolidStroke,
  KroStyleUtils,
  KroText,
} from '#toolkit'
import { KroLegend } from './legend.ts'

/** A colour ramp from a minimum to a maximum value. */
export interface ContinuousAttrGroups {
  getMinLabel(): string
  getMaxLabel(): string
  getRamp(): string[]
}

/** Groups that each have their own colour. */
export interface DiscreteAttrGroups {
  getMappingsArray(): { groupLabel: string; params: { color: string; pattern?: string | null } }[]
}

/** The largest share of the available height that a list of groups may take. */
const MAX_HEIGHT_SHARE = 0.4
const RAMP_WIDTH = 60
const RAMP_HEIGHT = 15
const LABEL_GAP = 5

/** Renders a small legend for a component that colours its data by groups. */
export const KroLegendAttrGroupsRenderer = {
  /** Adds the legend to the container and returns it. Returns null for anything but such groups. */
  renderAttrGroups(
    context: KroContext,
    eventManager: KroEventManager,
    container: KroContainer,
    availWidth: number,
    availHeight: number,
    attrGroups: ContinuousAttrGroups | DiscreteAttrGroups | null | undefined,
    styles: { labelStyle: KroCSSStyle },
  ): KroDisplayable | null {
    if (!attrGroups) return null
    if ('getRamp' in attrGroups) {
      const legend = newRampLegend(context, eventManager, availWidth, attrGroups, styles.labelStyle)
      container.addChild(legend)
      return legend
    }
    if (!('getMappingsArray' in attrGroups)) return null
    const legend = newGroupLegend(context, availWidth, availHeight, attrGroups, styles.labelStyle)
    container.addChild(legend)
    return legend
  },
}
KroObj.createSubclass(KroLegendAttrGroupsRenderer, KroObj, 'KroLegendAttrGroupsRenderer')

/** Creates the ramp between its two labels, or alone if there is no room for them. */
function newRampLegend(
  context: KroContext,
  eventManager: KroEventManager,
  availWidth: number,
  attrGroups: ContinuousAttrGroups,
  labelStyle: KroCSSStyle,
): KroContainer {
  const legend = new KroContainer(context)
  const [minLabel, maxLabel] = [attrGroups.getMinLabel(), attrGroups.getMaxLabel()]
  const isR2L = KroStyleUtils.isLocaleR2L()
  const colors = attrGroups.getRamp()

  const ramp = new KroRect(context, 0, 0, RAMP_WIDTH, RAMP_HEIGHT)
  ramp.setFill(new KroLinearGradientFill(0, isR2L ? colors.toReversed() : colors))
  ramp.setStroke(new KroSolidStroke('#000000'))
  eventManager.associate(ramp, new KroSimpleObjPeer(`${minLabel} - ${maxLabel}`))
  legend.addChild(ramp)

  const [left, right] = (isR2L ? [maxLabel, minLabel] : [minLabel, maxLabel]).map(label => {
    const text = new KroText(context, label, 0, RAMP_HEIGHT / 2)
    text.setCSSStyle(labelStyle)
    KroLayoutUtils.alignTextStart(text)
    text.alignCenter()
    return text
  }) as [KroText, KroText]
  const [leftWidth, rightWidth] = [left, right].map(text => text.getDimensions()?.w ?? 0) as [number, number]
  const rampX = leftWidth + LABEL_GAP
  const rightX = rampX + RAMP_WIDTH + LABEL_GAP
  if (rightX + rightWidth > availWidth) return legend
  ramp.setTranslateX(rampX)
  right.setTranslateX(rightX)
  legend.addChild(left)
  legend.addChild(right)
  return legend
}

function newGroupLegend(
  context: KroContext,
  availWidth: number,
  availHeight: number,
  attrGroups: DiscreteAttrGroups,
  labelStyle: KroCSSStyle,
): KroLegend {
  const items = attrGroups.getMappingsArray().map(({ groupLabel, params: { color, pattern } }) => ({
    text: groupLabel,
    color,
    pattern,
    borderColor: '#000000',
  }))
  const data = { sections: [{ items }] }
  const legend = KroLegend.newInstance(context, null, null, {
    layout: { outerGapWidth: 0, outerGapHeight: 0 },
    textStyle: labelStyle.toString(),
  })
  const { width, height } = legend.getPreferredSize(data, availWidth, availHeight * MAX_HEIGHT_SHARE)
  legend.render(data, width, height)
  // An almost transparent background gives the legend its measured size, whatever it shows.
  const background = new KroRect(context, 0, 0, width, height)
  background.setFill(new KroSolidFill('#FFFFFF', 0.01))
  legend.addChildAt(background, 0)
  return legend
}
