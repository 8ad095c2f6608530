import {
  type KroContainer,
  KroCSSStyle,
  type KroEventManager,
  KroObj,
  KroSimpleObjPeer,
  KroStyleUtils,
  KroText,
} from '#toolkit'
import type { ValueConverter } from './options.ts'

export const KroChartTextUtils = {
  /**
   * Puts a text into the container, cut to the space where it must be; then its tip has the whole text. Answers
   * null, and adds nothing, when there is no room.
   */
  createText(
    eventManager: KroEventManager,
    container: KroContainer,
    text: string,
    style: string | null | undefined,
    x: number,
    y: number,
    width: number,
    height: number,
  ): KroText | null {
    const shape = new KroText(container.getContext(), text, x, y)
    shape.setCSSStyle(new KroCSSStyle(style ?? undefined))
    if (!shape.truncateToSpace(container, width, height)) return null
    if (shape.isTruncated()) eventManager.associate(shape, new KroSimpleObjPeer(text))
    container.addChild(shape)
    return shape
  },

  /** Among texts that run from right to left, a mark keeps the minus before its number. A unit stays where it is. */
  keepSign: (text: string, value: number): string =>
    value < 0 && KroStyleUtils.isLocaleR2L() ? text.replace(/[-\u2212]/, '\u200e$&') : text,

  /** The converter of a page's options, as far as it can be used. */
  usableConverter: (converter: Partial<ValueConverter> | null | undefined): ValueConverter | undefined =>
    converter?.getAsString && converter.getAsObject ? (converter as ValueConverter) : undefined,
}
KroObj.createSubclass(KroChartTextUtils, KroObj, 'KroChartTextUtils')
