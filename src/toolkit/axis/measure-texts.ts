import { type KroContext, KroCSSStyle, KroRectangle, KroText } from '#toolkit'

/** The boxes of the texts in an inline style. */
export function measureTexts(context: KroContext, style: string, texts: readonly string[]): KroRectangle[] {
  const field = new KroText(context, '', 0, 0)
  field.setCSSStyle(new KroCSSStyle(style))
  const stage = context.getStage()
  stage.addChild(field)
  try {
    return texts.map(text => {
      field.setTextString(text)
      return field.getDimensions() ?? new KroRectangle()
    })
  } finally {
    stage.removeChild(field)
  }
}
