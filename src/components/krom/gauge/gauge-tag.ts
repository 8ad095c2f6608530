import $ from 'jquery'
import { getValue, reportChange } from '#common-tags'
import type { KroGauge } from '#gauge'
import {
  ActionEvent,
  acceptEvent,
  elementOf,
  getComputedStyle,
  isValueFalse,
  modes,
  processZovEvent,
  type TypeHandler,
  type ZovNode,
} from '#page'
import { type KroBaseComponentEvent, KroJSONUtils, KroValueChangeEvent } from '#toolkit'
import {
  findAllParts,
  readConverter,
  readDescription,
  readGiven,
  readNumbers,
  readTexts,
  toNumber,
} from '../attributes.ts'
import { drawnTag } from '../drawing/drawn-tag.ts'
import type { Size } from '../drawing/fitting.ts'
import { textProbe } from '../drawing/style-probes.ts'
import { findAction } from '../item-action.ts'

/** How gauges look and move, unless the page or its style sheets say otherwise. */
export const DefaultGaugeStyle = {
  animationDuration: 1000,
  animationOnDataChange: 'none',
  animationOnDisplay: 'none',
  visualEffects: 'auto',
}

/** Shown in previews, and by tags without a value. */
const EXAMPLE = { minValue: 0, maxValue: 100, value: 65 }

/** Returns a tag that shows one value within a range. Each kind of gauge can have its own options. */
export function gaugeTag(
  component: string,
  standardSize: Size,
  readOwnOptions: (node: ZovNode) => object = () => ({}),
): TypeHandler {
  return {
    ...drawnTag<KroGauge>({
      component,
      standardSize,
      probes: [textProbe('_gaugeLabelDiv', 'krom-gaugeLabel', labelStyle => ({ labelStyle }))],
      listen,
      describe,
      needsAll: () => true,
      read: node => ({
        options: { ...readOptions(node), ...readOwnOptions(node) },
        data: readData(node),
        hear: event => reactToGauge(node, event),
      }),
    }),

    /** Removes the gauge's own converter: the user chooses a number, so there is no text to convert. */
    createChildrenNodes(node) {
      node.setConverter(null)
      return false
    },
  }
}

function listen(root: HTMLElement, node: ZovNode): void {
  $(root).tap(event => {
    const isAwaited = findAction(node) !== undefined
    // A tap that the gauge handles must not reach the row around it.
    if (isAwaited || isValueFalse(node.getAttribute('readOnly'))) event.stopPropagation()
    if (isAwaited && acceptEvent()) processZovEvent(node, 'action', null, undefined, new ActionEvent())
  })
  // Dragging the value is not a tap.
  $(root).drag({})
}

/** Screen readers and keys treat an editable gauge as a slider. Otherwise, the value is part of the picture's name. */
function describe(root: HTMLElement, node: ZovNode, gauge: KroGauge): void {
  const { minValue, maxValue } = gauge.__getData()
  const name = readDescription(node)
  const text = gauge.getValueText()
  const isEditable = gauge.__getOptions().readOnly === false
  root.role = isEditable ? 'slider' : 'img'
  root.tabIndex = isEditable ? 0 : -1
  root.ariaLabel = (isEditable ? name : [name, text].filter(Boolean).join(': ')) || null
  root.ariaValueText = isEditable ? text : null
  root.ariaValueNow = isEditable && text ? String(gauge._getKnownValue()) : null
  root.ariaValueMin = isEditable ? String(minValue) : null
  root.ariaValueMax = isEditable ? String(maxValue) : null
}

function readOptions(node: ZovNode): object {
  const { CustomGaugeStyle } = globalThis as { CustomGaugeStyle?: object }
  // A hidden one still has the settings that it had when it applied.
  const [gaugeLabelFormat] = findAllParts(node, 'gaugeLabelFormat')
  const readOnly = node.getAttribute('readOnly')
  const options = {
    ...readNumbers(node, 'animationDuration'),
    ...readTexts(node, 'animationOnDisplay', 'animationOnDataChange'),
    ...readGiven(node, 'labelDisplay', 'emptyText', 'type', 'visualEffects'),
    // The toolkit needs a boolean: with a text, the gauge would not be editable.
    readOnly: !isValueFalse(readOnly),
    ...(gaugeLabelFormat && {
      labelFormat: { ...readConverter(gaugeLabelFormat), ...readGiven(gaugeLabelFormat, 'scaling') },
    }),
    ...readColors(node),
  }
  const standard = { color: '#33CC33', borderColor: null, ...DefaultGaugeStyle }
  return KroJSONUtils.merge(options, KroJSONUtils.merge(CustomGaugeStyle, standard))
}

function readColors(node: ZovNode): object {
  if (modes.dtmode) return {}
  const colors = readGiven(node, 'color', 'borderColor')
  // An empty colour stands for the border colour of the element.
  if (colors.borderColor === '') colors.borderColor = getComputedStyle(elementOf(node)!).borderBottomColor
  return colors
}

function readData(node: ZovNode) {
  const hasValue = node.isAttributeDefined('value')
  const thresholds = findAllParts(node, 'threshold')
  return {
    ...EXAMPLE,
    ...(!modes.dtmode && readNumbers(node, 'minValue', 'maxValue')),
    // If the model has no value, the gauge says so.
    ...(!modes.dtmode && hasValue && { value: toNumber(getValue(node)) ?? null }),
    ...readTexts(node, 'rotation'),
    tooltip: readDescription(node),
    ...(thresholds.length > 0 && { thresholds: thresholds.map(readThreshold) }),
  }
}

function readThreshold(node: ZovNode): object {
  return { ...readTexts(node, 'color', 'borderColor', 'text'), ...readNumbers(node, 'maxValue') }
}

/** Reports a value that the user has chosen. If the model refuses it, the gauge returns to the old one. */
function reactToGauge(node: ZovNode, event: KroBaseComponentEvent): void {
  if (!(event instanceof KroValueChangeEvent)) return
  const [before, now] = [event.getOldValue(), event.getNewValue()]
  if (before !== now) reportChange(node, before, now)
}
