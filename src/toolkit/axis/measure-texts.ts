import { type KroContext, KroCSSStyle, type KroRectangle, KroText } from '#toolkit'

/** How large the texts are in an inline style. */
export function measureTexts(context: KroContext, style: string, texts: readonly string[]): KroRectangle[] {
  const meter = new KroText(context)
  meter.setCSSStyle(new KroCSSStyle(style))
  return texts.map(text => meter.measureText(text))
}
