import { KroCSSStyle, KroLayoutUtils, KroObj, KroTextArea } from '#toolkit'
import { LABEL_LEADING } from './label-space.ts'
import { generateSliceLabelString } from './label-text.ts'
import { placeOutsideLabels } from './outside-labels.ts'
import type { KroPieChart } from './pie-chart.ts'
import { LabelPosition } from './pie-info.ts'
import { computeTotal } from './pie-layout.ts'
import { KroPieRenderUtils } from './render-utils.ts'
import type { KroPieSlice } from './slice.ts'

/** How far from the centre labels stand in their slices. */
const INSIDE_SHARE = 0.66

/** Gives the slices their labels, in the place where they are to stand, and the ends of their feelers. */
export const KroSliceLabelLayout = {
  layoutLabelsAndFeelers(pie: KroPieChart): void {
    const info = pie.getPieInfo()
    if (info.getLabelPosition() === LabelPosition.NONE) return
    const slices = pie.__getSlices()
    const total = computeTotal(slices.map(slice => slice.getSliceInfo().getValue() ?? 0))
    const labels = slices.flatMap(slice => {
      const text = generateSliceLabelString(info, slice.getSliceInfo(), total)
      return text ? { slice, text, label: createLabel(pie, text) } : []
    })
    if (info.getLabelPosition() === LabelPosition.INSIDE) {
      for (const { slice, label } of labels) putInside(pie, slice, label)
    } else if (labels.length) putOutside(pie, labels)
  },
}
KroObj.createSubclass(KroSliceLabelLayout, KroObj, 'KroSliceLabelLayout')

function createLabel(pie: KroPieChart, text: string): KroTextArea {
  const label = new KroTextArea(pie.getContext(), 0, 0)
  label.setCSSStyle(pie.getPieInfo().getCSSStyle() ?? new KroCSSStyle())
  label.setText(text)
  return label
}

function putInside(pie: KroPieChart, slice: KroPieSlice, label: KroTextArea): void {
  const center = pie.getCenter()
  const offset = slice.getExplodeOffset()
  const { x, y } = KroPieRenderUtils.reflectAngleOverYAxis(
    slice.getMidAngle(),
    center.x + offset.x,
    center.y + offset.y,
    INSIDE_SHARE * pie.getRadiusX(),
    INSIDE_SHARE * pie.getRadiusY(),
  )
  label.setX(x)
  label.setY(y)
  label.alignMiddle()
  label.alignCenter()
  slice.setSliceLabel(label)
}

interface SliceLabel {
  slice: KroPieSlice
  text: string
  label: KroTextArea
}

function putOutside(pie: KroPieChart, labels: readonly SliceLabel[]): void {
  const hasFeelers = pie.getPieInfo().getLabelPosition() === LabelPosition.OUTSIDE_FEELERS
  const explode = Math.max(...pie.__getSlices().map(slice => slice.getExplode()))
  const places = placeOutsideLabels(
    {
      center: pie.getCenter(),
      radiusX: pie.getRadiusX(),
      radiusY: pie.getRadiusY(),
      depth: pie.is3D() ? pie.getDepth() : 0,
      explode: Math.min(explode, pie.__calcMaxExplodeDistance()),
      frame: pie.__getFrame(),
    },
    labels.map(({ slice, text }) => ({ text, angle: slice.getMidAngle() })),
    labels[0]!.label,
  )
  for (const [index, { slice, label }] of labels.entries()) {
    const place = places[index]
    if (!place) continue
    label.setX(place.x)
    label.setY(place.y)
    if (place.isLeft) KroLayoutUtils.alignTextEnd(label)
    else KroLayoutUtils.alignTextStart(label)
    label.setLeading(LABEL_LEADING)
    label.setMaxLines(place.lineCount)
    label.setMaxWidth(place.width)
    slice.setSliceLabel(label)
    if (hasFeelers) slice.setOutsideFeelerPoints(...place.feeler)
  }
}
