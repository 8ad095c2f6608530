import { KroChartTextUtils } from '#axis'
import { type KroPieInfo, LabelPosition, LabelType } from './pie-info.ts'
import type { KroSliceInfo } from './slice-info.ts'

/** What the label of a slice says; empty where it has nothing to say. */
export function generateSliceLabelString(pie: KroPieInfo, slice: KroSliceInfo, total: number): string {
  if (pie.getLabelPosition() === LabelPosition.NONE) return ''
  const text = slice.getText() ?? ''
  const percent = () => formatPercent(pie, total && (Math.abs(slice.getValue() ?? 0) / total) * 100)
  const value = () => formatValue(pie, slice.getValue())
  const withText = (number: string) => [text, number].filter(Boolean).join(', ')
  switch (pie.getLabelType()) {
    case LabelType.VALUE:
      return value()
    case LabelType.TEXT:
      return text
    case LabelType.TEXT_PERCENT:
      return withText(percent())
    case LabelType.TEXT_VALUE:
      return withText(value())
    case LabelType.CUSTOM:
      return text || '?'
    default:
      return percent()
  }
}

function formatPercent(pie: KroPieInfo, percent: number): string {
  return format(pie, percent / 100) ?? `${fourDigits(percent)}%`
}

function formatValue(pie: KroPieInfo, value: number | undefined): string {
  if (value === undefined || Number.isNaN(value)) return ''
  return format(pie, value) ?? String(value)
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

/** As many decimals as there is room for; the rest is cut, so that shares do not add up to more than the whole. */
function fourDigits(percent: number): string {
  // What is smaller would come as a power of ten.
  const digits = percent < 0.001 ? '0' : String(percent)
  return (digits.includes('.') ? digits : `${digits}.`).padEnd(5, '0').slice(0, 5)
}
