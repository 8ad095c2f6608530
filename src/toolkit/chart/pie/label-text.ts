import { KroChartTextUtils } from '#axis'
import { KroNumberText } from '#toolkit'
import { type KroPieInfo, LabelPosition, LabelType } from './pie-info.ts'
import type { KroSliceInfo } from './slice-info.ts'

/** What the label of a slice says. */
export interface SliceLabelText {
  /** Empty where it has nothing to say. */
  whole: string
  /** What is left without the number. */
  words: string
  number?: FormattedNumber | undefined
  /** The same with shorter and shorter numbers, for where there is little room. */
  shorten(): string[]
}

export function readLabelText(pie: KroPieInfo, slice: KroSliceInfo, total: number): SliceLabelText {
  if (pie.getLabelPosition() === LabelPosition.NONE) return joinTexts('')
  const text = slice.getText() ?? ''
  switch (pie.getLabelType()) {
    case LabelType.VALUE:
      return joinTexts('', formatValue(pie, slice.getValue()))
    case LabelType.TEXT:
      return joinTexts(text)
    case LabelType.TEXT_PERCENT:
      return joinTexts(text, formatShare(pie, slice, total))
    case LabelType.TEXT_VALUE:
      return joinTexts(text, formatValue(pie, slice.getValue()))
    case LabelType.CUSTOM:
      return joinTexts(text || '?')
    default:
      return joinTexts('', formatShare(pie, slice, total))
  }
}

interface FormattedNumber {
  value: number
  text: string
  /** Of the whole pie. */
  isShare?: boolean
}

/** What labels with numbers become where these are written alike, shorter and shorter. */
export function writeAlike(labels: readonly SliceLabelText[]): Map<SliceLabelText, SliceLabelText>[] {
  const values = labels.map(({ number }) => number!.value)
  const texts = labels.map(({ number }) => number!.text)
  const forms = KroNumberText.shorten(values, texts, Number.POSITIVE_INFINITY)
  // All would be as exact as a tiny share asks for.
  const areShares = labels.every(({ number }) => number!.isShare)
  const rounded = areShares ? [1, 0].map(decimals => KroNumberText.round(values, texts, decimals)) : []
  return [...forms, ...rounded].map(form => {
    const write = (label: SliceLabelText, index: number) => {
      const number = { value: values[index]!, text: form[index]! }
      return { ...joinTexts(label.words, number), shorten: () => [] }
    }
    return new Map(labels.map((label, index) => [label, write(label, index)]))
  })
}

function joinTexts(words: string, number?: FormattedNumber): SliceLabelText {
  // A number does not end on another line.
  const join = (text = '') => [words, text.replaceAll(' ', '\u00a0')].filter(Boolean).join(', ')
  return {
    whole: join(number?.text),
    words,
    number,
    shorten: () =>
      (number ? KroNumberText.shorten([number.value], [number.text]) : []).map(([text]) => join(text)),
  }
}

function formatShare(pie: KroPieInfo, slice: KroSliceInfo, total: number): FormattedNumber {
  const value = total && Math.abs(slice.getValue() ?? 0) / total
  const text = format(pie, value)
  return { ...(text === undefined ? writeFourDigits(value * 100) : { value, text }), isShare: true }
}

function formatValue(pie: KroPieInfo, value: number | undefined): FormattedNumber | undefined {
  if (value === undefined || Number.isNaN(value)) return undefined
  return { value, text: format(pie, value) ?? KroNumberText.writePlain(value) }
}

/** Undefined where the pie has nothing that writes numbers, or nothing that works. */
function format(pie: KroPieInfo, value: number): string | undefined {
  const converter = KroChartTextUtils.usableConverter(pie.getConverter())
  if (converter) return converter.getAsString(value)
  try {
    return pie.getValueFormat()?.getFormattedValue(value)
  } catch {
    return undefined
  }
}

/** A share with four digits; the rest is cut, so that shares do not add up to more than the whole. */
function writeFourDigits(percent: number): FormattedNumber {
  const decimals = percent >= 100 ? 1 : percent >= 10 ? 2 : 3
  // What is a little less by rounding alone is the number itself.
  const cut = Math.floor(Number((percent * 10 ** decimals).toPrecision(12))) / 10 ** decimals
  return { value: cut, text: `${KroNumberText.write(cut, decimals)}%` }
}
