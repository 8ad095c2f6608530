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
   * Adds a text to the container, truncated if necessary; its tooltip then shows the whole text. Returns null and adds
   * nothing if there is no room.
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

  /** On right-to-left pages, adds a mark that keeps the minus sign in front of its number. A unit stays where it is. */
  keepSign: (text: string, value: number): string =>
    value < 0 && KroStyleUtils.isLocaleR2L() ? text.replace(/[-\u2212]/, '\u200e$&') : text,

  /** Returns the converter of a page's options if it has both methods. */
  usableConverter: (converter: Partial<ValueConverter> | null | undefined): ValueConverter | undefined =>
    converter?.getAsString && converter.getAsObject ? (converter as ValueConverter) : undefined,
}
KroObj.createSubclass(KroChartTextUtils, KroObj, 'KroChartTextUtils')
