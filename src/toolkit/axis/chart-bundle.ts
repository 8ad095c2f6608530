import { KroBundle, KroObj } from '#toolkit'

/**
 * The built-in texts of charts and axes. The key of a text in the catalogs is "KroChartBundle." followed by its name.
 */
export class KroChartBundle extends KroBundle {
  static readonly EMPTY_TEXT = 'No data to display'
  static readonly DEFAULT_GROUP_NAME = 'Group {0}'
  static readonly LABEL_SERIES = 'Series: {0}'
  static readonly LABEL_GROUP = 'Group: {0}'
  static readonly LABEL_VALUE = 'Value: {0}'
  static readonly LABEL_X = 'X: {0}'
  static readonly LABEL_Y = 'Y: {0}'
  static readonly LABEL_Z = 'Z: {0}'
  static readonly LABEL_LOW = 'Low: {0}'
  static readonly LABEL_HIGH = 'High: {0}'

  // Not static, since formatters read the suffixes of scaled numbers from any component's bundle.
  get SCALING_SUFFIX_THOUSAND(): string {
    return 'K'
  }
  get SCALING_SUFFIX_MILLION(): string {
    return 'M'
  }
  get SCALING_SUFFIX_BILLION(): string {
    return 'B'
  }
  get SCALING_SUFFIX_TRILLION(): string {
    return 'T'
  }
  get SCALING_SUFFIX_QUADRILLION(): string {
    return 'Q'
  }
}
KroObj.createSubclass(KroChartBundle, KroBundle, 'KroChartBundle')
