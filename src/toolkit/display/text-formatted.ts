import { KroObj } from '../core/obj.ts'
import { KroRectangle } from '../draw/values.ts'
import type { KroContext } from './context.ts'
import { KroText } from './text.ts'

/** A text in a small markup language, which the back end parses and draws. */
export class KroTextFormatted extends KroText {
  constructor(context?: KroContext, x?: number, y?: number, id?: string) {
    super()
    if (new.target === KroTextFormatted) this.Init(context!, x, y, id)
  }

  override Init(context: KroContext, x?: any, y?: any, id?: any): void {
    this._impl ??= context.getImplFactory().newTextFormatted(x, y, id)
    super.Init(context)
  }

  /** The text without its markup. */
  override getText(): string {
    return this._getText()
  }

  override setText(markup?: string): void {
    this._setText(markup)
    this._dim = undefined
    this._uncut = undefined
    this._bTruncated = false
  }

  /** Includes the indentation of lists in the width. */
  override GetDimsForCaching(): KroRectangle {
    const box = this.getDimensions()
    const indent = box.x - this.getX()
    return indent > 0 ? new KroRectangle(this.getX(), box.y, box.w + indent, box.h) : box
  }
}
KroObj.createSubclass(KroTextFormatted, KroText, 'KroTextFormatted')
