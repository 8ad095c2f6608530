import type { ValueConverter } from '#axis'
import { type KroCSSStyle, KroFill, KroObj } from '#toolkit'

/** Where the labels of the slices are placed. */
export const LabelPosition = {
  /** Like `OUTSIDE`. */
  UNSPEC: -1,
  NONE: 0,
  INSIDE: 1,
  OUTSIDE: 2,
  /** Outside, each connected to its slice by a line. */
  OUTSIDE_FEELERS: 3,
} as const

/** What the labels show. */
export const LabelType = {
  /** Like `PERCENT`. */
  UNSPEC: -1,
  PERCENT: 0,
  VALUE: 1,
  TEXT: 2,
  TEXT_PERCENT: 3,
  TEXT_VALUE: 4,
  /** The text, or a question mark if there is none. */
  CUSTOM: 5,
} as const

export type LabelPosition = (typeof LabelPosition)[keyof typeof LabelPosition]
export type LabelType = (typeof LabelType)[keyof typeof LabelType]

/** Formats the numbers of labels if there is no converter. */
export interface PieValueFormat {
  getFormattedValue(value: number): string
}

/** The appearance of a pie, apart from its position and its slices. */
export class KroPieInfo extends KroObj {
  declare _labelPosition: LabelPosition
  declare _labelType: LabelType
  declare _feelerColor: string
  declare _style: KroCSSStyle | undefined
  declare _converter: ValueConverter | undefined
  declare _labelVF: PieValueFormat | undefined
  declare _isSliceInteractive: boolean
  declare _fillType: number
  declare _hasVisualEffects: boolean
  declare _duration: number | undefined

  constructor() {
    super()
    this._labelPosition = LabelPosition.UNSPEC
    this._labelType = LabelType.UNSPEC
    this._feelerColor = '#000000'
    this._isSliceInteractive = false
    this._fillType = KroFill.NONE
    this._hasVisualEffects = true
  }

  getLabelPosition(): LabelPosition {
    return this._labelPosition
  }

  setLabelPosition(position: LabelPosition): void {
    this._labelPosition = position
  }

  getLabelType(): LabelType {
    return this._labelType
  }

  setLabelType(type: LabelType): void {
    this._labelType = type
  }

  getFeelerColor(): string {
    return this._feelerColor
  }

  setFeelerColor(color: string): void {
    this._feelerColor = color
  }

  /** The style of the labels. */
  getCSSStyle(): KroCSSStyle | undefined {
    return this._style
  }

  setCSSStyle(style: KroCSSStyle | undefined): void {
    this._style = style
  }

  /** Formats the numbers of labels. It gets shares as fractions. */
  getConverter(): ValueConverter | undefined {
    return this._converter
  }

  setConverter(converter: ValueConverter | undefined): void {
    this._converter = converter
  }

  getValueFormat(): PieValueFormat | undefined {
    return this._labelVF
  }

  setValueFormat(format: PieValueFormat | undefined): void {
    this._labelVF = format
  }

  /** Whether single slices may be pulled out. */
  isSliceInteractive(): boolean {
    return this._isSliceInteractive
  }

  setSliceInteractive(isInteractive: boolean): void {
    this._isSliceInteractive = isInteractive
  }

  /** One of the types of `KroFill`. Anything but a gradient or a pattern is a solid colour. */
  getFillType(): number {
    return this._fillType
  }

  setFillType(type: number): void {
    this._fillType = type
  }

  /** Whether a flat pie has a shadow, and a solid one a bright rim. */
  hasVisualEffects(): boolean {
    return this._hasVisualEffects
  }

  setVisualEffects(hasEffects: boolean): void {
    this._hasVisualEffects = hasEffects
  }

  /** In seconds. */
  getAnimationDuration(): number | undefined {
    return this._duration
  }

  setAnimationDuration(seconds: number): void {
    this._duration = seconds
  }
}
KroObj.createSubclass(KroPieInfo, KroObj, 'KroPieInfo')
