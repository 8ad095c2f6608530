import { KroChartTextUtils } from '#axis'
import { KroNumberText } from '#toolkit'
import { type KroPieInfo, LabelPosition, LabelType } from './pie-info.ts'
import type { KroSliceInfo } from './slice-info.ts'

/** The text of a slice's label. */
export interface SliceLabelText {
  /** The full text. Empty if there is nothing to show. */
  whole: string
  /** The text without the number. */
  words: string
  number?: FormattedNumber | undefined
  /** Returns the text with shorter and shorter numbers, for labels with little room. */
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
  /** For a share of the pie: the whole pie in the same unit, which is 1 or 100. */
  shareOf?: number
}

/** Returns shorter and shorter versions of labels with numbers. In each version, all numbers have the same format. */
export function writeAlike(labels: readonly SliceLabelText[]): Map<SliceLabelText, SliceLabelText>[] {
  const values = labels.map(({ number }) => number!.value)
  const texts = labels.map(({ number }) => number!.text)
  const forms = KroNumberText.shorten(values, texts, Number.POSITIVE_INFINITY)
  // Otherwise all shares would keep the precision that a tiny one needs.
  const areShares = labels.every(({ number }) => number!.shareOf)
  const rounded = areShares ? [1, 0].map(decimals => KroNumberText.round(values, texts, decimals)) : []
  const isRight = (form: string[]) => form.every((text, index) => !claimsAll(labels[index]!.number!, text))
  return [...forms, ...rounded].filter(isRight).map(form => {
    const write = (label: SliceLabelText, index: number) => {
      const number = { value: values[index]!, text: form[index]! }
      return { ...joinTexts(label.words, number), shorten: () => [] }
    }
    return new Map(labels.map((label, index) => [label, write(label, index)]))
  })
}

/** Whether a shortened text says "100%" for a slice that has others beside it. */
function claimsAll({ value, shareOf }: FormattedNumber, text: string): boolean {
  const rest = shareOf ? shareOf - value : 0
  return rest > 0 && !KroNumberText.isRight(text, value, 0.9 * rest)
}

function joinTexts(words: string, number?: FormattedNumber): SliceLabelText {
  // A number must not wrap.
  const join = (text = '') => [words, text.replaceAll(' ', '\u00a0')].filter(Boolean).join(', ')
  return {
    whole: join(number?.text),
    words,
    number,
    shorten: () => (number ? shortenNumber(number) : []).map(join),
  }
}

function shortenNumber(number: FormattedNumber): string[] {
  const texts = KroNumberText.shorten([number.value], [number.text]).flat()
  return texts.filter(text => !claimsAll(number, text))
}

function formatShare(pie: KroPieInfo, slice: KroSliceInfo, total: number): FormattedNumber {
  const value = total && Math.abs(slice.getValue() ?? 0) / total
  const text = format(pie, value)
  return text === undefined ? { ...writeFourDigits(value * 100), shareOf: 100 } : { value, text, shareOf: 1 }
}

function formatValue(pie: KroPieInfo, value: number | undefined): FormattedNumber | undefined {
  if (value === undefined || Number.isNaN(value)) return undefined
  return { value, text: format(pie, value) ?? KroNumberText.writePlain(value) }
}

/** Returns undefined if the pie has no working converter or format. */
function format(pie: KroPieInfo, value: number): string | undefined {
  const converter = KroChartTextUtils.usableConverter(pie.getConverter())
  if (converter) return converter.getAsString(value)
  try {
    return pie.getValueFormat()?.getFormattedValue(value)
  } catch {
    return undefined
  }
}

/** Writes a share with four digits. The rest is truncated, so that shares do not add up to more than the whole. */
function writeFourDigits(percent: number): FormattedNumber {
  const decimals = percent >= 100 ? 1 : percent >= 10 ? 2 : 3
  // Without rounding errors, which would turn 29 into 28.99.
  const cut = Math.floor(Number((percent * 10 ** decimals).toPrecision(12))) / 10 ** decimals
  return { value: cut, text: `${KroNumberText.write(cut, decimals)}%` }
}
