import { KroObj } from '#toolkit'
import type { Id } from '../data/chart-data.ts'

/** The content and appearance of one slice. Animations that pull slices out update its explode value. */
export class KroSliceInfo extends KroObj {
  declare _id: Id | undefined
  declare _value: number | undefined
  declare _fillColor: string | undefined
  declare _fillAlpha: number | undefined
  declare _fillPattern: string | undefined
  declare _strokeColor: string | undefined
  declare _strokeAlpha: number | undefined
  declare _explode: number
  declare _tooltip: string | undefined
  declare _contextMenuId: string | undefined
  declare _text: string | undefined
  declare _action: string | undefined

  constructor() {
    super()
    this._explode = 0
  }

  /** Identifies the slice when the data change. */
  getId(): Id | undefined {
    return this._id
  }

  setId(id: Id): void {
    this._id = id
  }

  getValue(): number | undefined {
    return this._value
  }

  setValue(value: number): void {
    this._value = value
  }

  /** The colour without its alpha. */
  getFillColor(): string | undefined {
    return this._fillColor
  }

  setFillColor(color: string): void {
    this._fillColor = color
  }

  getFillAlpha(): number | undefined {
    return this._fillAlpha
  }

  setFillAlpha(alpha: number): void {
    this._fillAlpha = alpha
  }

  getFillPattern(): string | undefined {
    return this._fillPattern
  }

  setFillPattern(pattern: string): void {
    this._fillPattern = pattern
  }

  /** Undefined for a slice without a border. */
  getStrokeColor(): string | undefined {
    return this._strokeColor
  }

  setStrokeColor(color: string): void {
    this._strokeColor = color
  }

  getStrokeAlpha(): number | undefined {
    return this._strokeAlpha
  }

  setStrokeAlpha(alpha: number): void {
    this._strokeAlpha = alpha
  }

  /** How far the slice should be pulled out, in pixels. */
  getExplode(): number {
    return this._explode
  }

  setExplode(explode: number): void {
    this._explode = explode
  }

  getTooltip(): string | undefined {
    return this._tooltip
  }

  setTooltip(tooltip: string | undefined): void {
    this._tooltip = tooltip
  }

  getContextMenuId(): string | undefined {
    return this._contextMenuId
  }

  setContextMenuId(id: string): void {
    this._contextMenuId = id
  }

  /** The text of the label, without numbers. */
  getText(): string | undefined {
    return this._text
  }

  setText(text: string | undefined): void {
    this._text = text
  }

  getAction(): string | undefined {
    return this._action
  }

  setAction(action: string | undefined): void {
    this._action = action
  }
}
KroObj.createSubclass(KroSliceInfo, KroObj, 'KroSliceInfo')
