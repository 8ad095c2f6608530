import { type KroBundle, KroNumberText, KroObj } from '#toolkit'
import { decimalsOf, decimalsOfTicks } from './numbers.ts'

/** Base class of the formatters for the values of an axis. */
export class KroAbstractAxisValueFormatter extends KroObj {
  declare _bundle: KroBundle | undefined

  constructor(bundle?: KroBundle) {
    super()
    if (new.target === KroAbstractAxisValueFormatter) this.Init(bundle)
  }

  Init(bundle?: KroBundle, ..._args: any[]): void {
    this._bundle = bundle
  }

  format(_value: unknown): unknown {
    return undefined
  }

  GetBundle(): KroBundle | undefined {
    return this._bundle
  }
}
KroObj.createSubclass(KroAbstractAxisValueFormatter, KroObj, 'KroAbstractAxisValueFormatter')

type FormatterArgs = [
  bundle?: KroBundle,
  minValue?: number,
  maxValue?: number,
  /** Without one, the values are taken for whole numbers. */
  tickStep?: number | null,
  scale?: string | null,
  autoPrecision?: string | null,
]

/**
 * Formats 1,500,000 as 1.5M. The scale is given, or derived from the largest value. Unless the precision is "off", all
 * values have the number of decimals that the ticks need.
 */
export class KroLinearScaleAxisValueFormatter extends KroAbstractAxisValueFormatter {
  static readonly SCALE_NONE = 'none'
  static readonly SCALE_AUTO = 'auto'
  static readonly SCALE_THOUSAND = 'thousand'
  static readonly SCALE_MILLION = 'million'
  static readonly SCALE_BILLION = 'billion'
  static readonly SCALE_TRILLION = 'trillion'
  static readonly SCALE_QUADRILLION = 'quadrillion'

  declare _divisor: number
  declare _suffix: string
  /** In units of the scale. */
  declare _step: number
  /** If undefined, each value keeps its own decimals. */
  declare _decimalPlaces: number | undefined

  constructor(...args: FormatterArgs) {
    super()
    if (new.target === KroLinearScaleAxisValueFormatter) this.Init(...args)
  }

  override Init(
    ...[bundle, minValue = 0, maxValue = 0, tickStep, scale, autoPrecision]: FormatterArgs
  ): void {
    super.Init(bundle)
    const largest = Math.max(Math.abs(minValue), Math.abs(maxValue))
    const { name, divisor } = KroNumberText.findScale(largest, scale)
    this._divisor = divisor
    this._suffix = divisor > 1 && bundle ? readSuffix(bundle, `SCALING_SUFFIX_${name.toUpperCase()}`) : ''
    this._step = (tickStep || 1) / divisor
    this._decimalPlaces =
      autoPrecision === 'off' ? undefined : decimalsOfTicks(minValue / divisor, this._step)
  }

  /** Returns a value that is not a number unchanged. */
  override format(value: unknown): unknown {
    const number = Number.parseFloat(String(value)) / this._divisor
    if (Number.isNaN(number)) return value
    return KroNumberText.write(number, this._decimalPlaces ?? decimalsOf(number, this._step)) + this._suffix
  }
}
KroObj.createSubclass(
  KroLinearScaleAxisValueFormatter,
  KroAbstractAxisValueFormatter,
  'KroLinearScaleAxisValueFormatter',
)

function readSuffix(bundle: KroBundle, name: string): string {
  const texts = bundle as unknown as Record<string, string>
  return bundle.getRBString(texts[name] ?? '', undefined, `KroChartBundle.${name}`)
}
