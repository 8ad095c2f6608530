import {
  KroColorUtils,
  KroCSSStyle,
  KroLayoutUtils,
  KroNumberText,
  KroObj,
  KroSolidFill,
  KroTextArea,
} from '#toolkit'
import { LABEL_LEADING } from './label-space.ts'
import { readLabelText, type SliceLabelText } from './label-text.ts'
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
    // What is on its way out has no part in the whole any more.
    const slices = pie.__getSlices().filter(slice => !slice._isLeaving)
    const total = computeTotal(slices.map(slice => slice.getSliceInfo().getValue() ?? 0))
    const labels = slices.flatMap(slice => {
      const text = readLabelText(info, slice.getSliceInfo(), total)
      return text.whole ? { slice, text } : []
    })
    if (info.getLabelPosition() === LabelPosition.INSIDE) {
      for (const { slice, text } of labels) putInside(pie, slice, text)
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

/** The sizes that letters may have inside a slice, as shares of their own. */
const INSIDE_SCALES = [1, 0.9, 0.8]

/** Leaves out what would reach over the edge of its slice. */
function putInside(pie: KroPieChart, slice: KroPieSlice, text: SliceLabelText): void {
  const center = pie.getCenter()
  const offset = slice.getExplodeOffset()
  const { x, y } = KroPieRenderUtils.reflectAngleOverYAxis(
    slice.getMidAngle(),
    center.x + offset.x,
    center.y + offset.y,
    INSIDE_SHARE * pie.getRadiusX(),
    INSIDE_SHARE * pie.getRadiusY(),
  )
  const label = createLabel(pie, text.whole)
  const fitted = KroNumberText.fit([text.whole, ...text.shorten()], words => {
    const { w, h } = label.measureText(words)
    return INSIDE_SCALES.find(scale => slice.hasRoomFor(x, y, scale * w, scale * h)) ?? 0
  })
  if (!fitted) return
  label.setText(fitted.text)
  const style = pie.getPieInfo().getCSSStyle()
  if (fitted.scale < 1) label.scaleFont(fitted.scale)
  const info = slice.getSliceInfo()
  const color = KroColorUtils.getReadable(
    style?.getStyle('color') ?? '#000000',
    info.getFillColor() ?? '#FFFFFF',
    info.getFillAlpha(),
  )
  label.setFill(new KroSolidFill(color))
  label.setX(x)
  label.setY(y)
  label.alignMiddle()
  label.alignCenter()
  slice.setSliceLabel(label, text.whole)
}

interface SliceLabel {
  slice: KroPieSlice
  text: SliceLabelText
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
    labels.map(({ slice, text }) => ({ label: text, angle: slice.getMidAngle() })),
    createLabel(pie, ''),
  )
  for (const [index, { slice, text }] of labels.entries()) {
    const place = places[index]
    if (!place) continue
    const label = createLabel(pie, place.text)
    label.setX(place.x)
    label.setY(place.y)
    if (place.isLeft) KroLayoutUtils.alignTextEnd(label)
    else KroLayoutUtils.alignTextStart(label)
    label.setLeading(LABEL_LEADING)
    label.setMaxLines(place.lineCount)
    label.setMaxWidth(place.width)
    slice.setSliceLabel(label, text.whole)
    if (hasFeelers) slice.setOutsideFeelerPoints(...place.feeler)
  }
}
