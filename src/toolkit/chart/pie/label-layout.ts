import {
  KroCSSStyle,
  KroFill,
  KroLayoutUtils,
  KroNumberText,
  KroObj,
  KroSolidFill,
  KroTextArea,
} from '#toolkit'
import { LABEL_LEADING, type PieBody } from './label-space.ts'
import { readLabelText, type SliceLabelText, writeAlike } from './label-text.ts'
import { placeOutsideLabels } from './outside-labels.ts'
import type { KroPieChart } from './pie-chart.ts'
import { LabelPosition } from './pie-info.ts'
import { computeTotal } from './pie-layout.ts'
import { KroPieRenderUtils } from './render-utils.ts'
import type { KroPieSlice } from './slice.ts'

/** How far from the centre labels inside their slices are, as a fraction of the radius. */
const INSIDE_SHARE = 0.66

/** Creates and places the labels of the slices, and sets the ends of their feelers. */
export const KroSliceLabelLayout = {
  layoutLabelsAndFeelers(pie: KroPieChart): void {
    const info = pie.getPieInfo()
    if (info.getLabelPosition() === LabelPosition.NONE) return
    // Slices that are not in the new data do not count for the total.
    const slices = pie.__getSlices().filter(slice => !slice._isLeaving)
    const total = computeTotal(slices.map(slice => slice.getSliceInfo().getValue() ?? 0))
    const labels = slices.flatMap(slice => {
      const text = readLabelText(info, slice.getSliceInfo(), total)
      return text.whole ? { slice, text } : []
    })
    if (info.getLabelPosition() === LabelPosition.INSIDE) putInside(pie, labels)
    else if (labels.length) putOutside(pie, labels)
  },
}
KroObj.createSubclass(KroSliceLabelLayout, KroObj, 'KroSliceLabelLayout')

function createLabel(pie: KroPieChart, text: string): KroTextArea {
  const label = new KroTextArea(pie.getContext(), 0, 0)
  label.setCSSStyle(pie.getPieInfo().getCSSStyle() ?? new KroCSSStyle())
  label.setText(text)
  return label
}

/** The font sizes to try for labels inside a slice, as fractions of the given size. */
const INSIDE_SCALES = [1, 0.9, 0.8]

interface SliceLabel {
  slice: KroPieSlice
  text: SliceLabelText
}

/** Places the labels. If some numbers have to be shortened, all get the same format, unless that would remove any. */
function placeAll<Place extends { text: string }>(
  labels: readonly SliceLabel[],
  place: (texts: readonly SliceLabelText[]) => (Place | undefined)[],
): (Place | undefined)[] {
  const texts = labels.map(({ text }) => text)
  const own = place(texts)
  const numbered = texts.filter(({ number, words }, i) => number && own[i] && own[i].text !== words)
  const areWhole = (places: readonly (Place | undefined)[], wanted: readonly SliceLabelText[]) =>
    texts.every((text, i) => !numbered.includes(text) || places[i]?.text === wanted[i]!.whole)
  if (areWhole(own, texts)) return own
  for (const alike of writeAlike(numbered)) {
    const wanted = texts.map(text => alike.get(text) ?? text)
    const places = place(wanted)
    if (areWhole(places, wanted)) return places
  }
  return own
}

/** Places labels inside their slices, and leaves out those that do not fit. */
function putInside(pie: KroPieChart, labels: readonly SliceLabel[]): void {
  // The lines of a pattern are drawn on white.
  const hasPattern = pie.getPieInfo().getFillType() === KroFill.PATTERN
  const meter = createLabel(pie, '')
  const centers = labels.map(({ slice }) => findCenter(pie, slice))
  const places = placeAll(labels, texts =>
    texts.map((text, index) => {
      const { x, y } = centers[index]!
      return KroNumberText.fit([text.whole, ...text.shorten()], words => {
        const { w, h } = meter.measureText(words)
        return INSIDE_SCALES.find(scale => labels[index]!.slice.hasRoomFor(x, y, scale * w, scale * h)) ?? 0
      })
    }),
  )
  for (const [index, { slice, text }] of labels.entries()) {
    const place = places[index]
    if (!place) continue
    const label = createLabel(pie, place.text)
    if (place.scale < 1) label.scaleFont(place.scale)
    const info = slice.getSliceInfo()
    const color = (!hasPattern && info.getFillColor()) || '#FFFFFF'
    label._adaptTo(new KroSolidFill(color, info.getFillAlpha()), !hasPattern)
    label.setX(centers[index]!.x)
    label.setY(centers[index]!.y)
    label.alignMiddle()
    label.alignCenter()
    slice.setSliceLabel(label, text.whole)
  }
}

/** Returns the centre of a label inside its slice. */
function findCenter(pie: KroPieChart, slice: KroPieSlice): { x: number; y: number } {
  const center = pie.getCenter()
  const offset = slice.getExplodeOffset()
  return KroPieRenderUtils.reflectAngleOverYAxis(
    slice.getMidAngle(),
    center.x + offset.x,
    center.y + offset.y,
    INSIDE_SHARE * pie.getRadiusX(),
    INSIDE_SHARE * pie.getRadiusY(),
  )
}

function putOutside(pie: KroPieChart, labels: readonly SliceLabel[]): void {
  const hasFeelers = pie.getPieInfo().getLabelPosition() === LabelPosition.OUTSIDE_FEELERS
  const explode = Math.max(...pie.__getSlices().map(slice => slice.getExplode()))
  const body: PieBody = {
    center: pie.getCenter(),
    radiusX: pie.getRadiusX(),
    radiusY: pie.getRadiusY(),
    depth: pie.is3D() ? pie.getDepth() : 0,
    explode: Math.min(explode, pie.__calcMaxExplodeDistance()),
    frame: pie.__getFrame(),
  }
  const meter = createLabel(pie, '')
  const places = placeAll(labels, texts => {
    const slices = texts.map((label, index) => ({ label, angle: labels[index]!.slice.getMidAngle() }))
    return placeOutsideLabels(body, slices, meter)
  })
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
