import $ from 'jquery'
import {
  ActionEvent,
  acceptEvent,
  elementOf,
  getComputedStyle,
  isValueFalse,
  modes,
  processZovEvent,
  type TypeHandler,
  ValueChangeEvent,
  type ZovNode,
} from '#page'
import { type KroBaseComponentEvent, KroJSONUtils, KroValueChangeEvent } from '#toolkit'
import {
  findAllParts,
  findParts,
  readConverter,
  readGiven,
  readNumbers,
  readTexts,
  toNumber,
} from '../attributes.ts'
import { drawnTag, redraw } from '../drawing/drawn-tag.ts'
import type { Size } from '../drawing/fitting.ts'
import { textProbe } from '../drawing/style-probes.ts'
import { findAction } from '../item-action.ts'

/** How gauges look and move where neither the page nor its style sheets say anything. */
export const DefaultGaugeStyle = {
  animationDuration: 1000,
  animationOnDataChange: 'none',
  animationOnDisplay: 'none',
  visualEffects: 'auto',
}

/** What previews show, and tags without a value. */
const EXAMPLE = { minValue: 0, maxValue: 100, value: 65 }

/** A tag for one value between two ends. A kind of gauge may have options of its own. */
export function gaugeTag(
  component: string,
  standardSize: Size,
  readOwnOptions: (node: ZovNode) => object = () => ({}),
): TypeHandler {
  return drawnTag({
    component,
    standardSize,
    probes: [textProbe('_gaugeLabelDiv', 'krom-gaugeLabel', labelStyle => ({ labelStyle }))],
    listen,
    read(node) {
      const data = readData(node)
      return {
        options: { ...readOptions(node), ...readOwnOptions(node) },
        data,
        name: describe(node, data.value),
        hear: event => reactToGauge(node, event),
      }
    },
  })
}

function listen(root: HTMLElement, node: ZovNode): void {
  $(root).tap(event => {
    // A tap that means something to the gauge means nothing to the row that it stands in.
    if (isValueFalse(node.getAttribute('readOnly')) || findAction(node)) event.stopPropagation()
    if (acceptEvent()) processZovEvent(node, 'action', null, undefined, new ActionEvent())
  })
  // Who drags the value taps nothing.
  $(root).drag({})
}

function readOptions(node: ZovNode): object {
  const { CustomGaugeStyle } = globalThis as { CustomGaugeStyle?: object }
  const { gaugeLabelFormat } = findParts(node, 'gaugeLabelFormat')
  const readOnly = node.getAttribute('readOnly')
  const options = {
    ...readNumbers(node, 'animationDuration'),
    ...readTexts(node, 'animationOnDisplay', 'animationOnDataChange'),
    ...readGiven(node, 'labelDisplay', 'emptyText', 'type', 'visualEffects'),
    // A text would not make it editable.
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
  // An empty one stands for that of the element.
  if (colors.borderColor === '') colors.borderColor = getComputedStyle(elementOf(node)!).borderBottomColor
  return colors
}

function readData(node: ZovNode) {
  const hasValue = node.isAttributeDefined('value')
  const thresholds = findAllParts(node, 'threshold')
  return {
    ...EXAMPLE,
    ...(!modes.dtmode && readNumbers(node, 'minValue', 'maxValue')),
    // Without a value the gauge says that there is none.
    ...(!modes.dtmode && hasValue && { value: toNumber(node.getAttribute('value')) ?? null }),
    ...readTexts(node, 'rotation'),
    tooltip: node.getAttribute('shortDesc') ?? undefined,
    ...(thresholds.length > 0 && { thresholds: thresholds.map(readThreshold) }),
  }
}

function readThreshold(node: ZovNode): object {
  return { ...readTexts(node, 'color', 'borderColor', 'text'), ...readNumbers(node, 'maxValue') }
}

/** A screen reader hears the value too, as it is shown. */
function describe(node: ZovNode, value: number | null): string {
  const converter = findParts(node, 'gaugeLabelFormat').gaugeLabelFormat?.getConverter()
  const text = value === null ? '' : (converter?.getAsString(value) ?? value)
  return [node.getAttribute('shortDesc') ?? '', text].filter(part => part !== '').join(': ')
}

/** The user has dragged the value somewhere else. What the model refuses goes back. */
function reactToGauge(node: ZovNode, event: KroBaseComponentEvent): void {
  if (!(event instanceof KroValueChangeEvent)) return
  const [before, now] = [event.getOldValue(), event.getNewValue()]
  if (before === now) return
  const change = new ValueChangeEvent(before, now)
  processZovEvent(node, 'valueChange', 'value', now, change, 'whenLate').always(() => redraw(node))
}
