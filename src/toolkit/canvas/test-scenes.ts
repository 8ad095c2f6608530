import {
  KroArc,
  KroCircle,
  KroClipPath,
  KroContainer,
  type KroContext,
  KroCSSStyle,
  type KroDisplayable,
  KroDomXmlParser,
  type KroFill,
  KroLine,
  KroLinearGradientFill,
  KroLinearGradientStroke,
  KroMarker,
  KroMarkerUtils,
  KroOval,
  KroPath,
  KroPatternFill,
  KroPolygon,
  KroPolyline,
  KroRadialGradientFill,
  KroRect,
  KroShadow,
  type KroShape,
  KroSolidFill,
  KroSolidStroke,
  KroStroke,
  KroText,
  KroTextArea,
} from '#toolkit'

/** For tests: drawings of 200 by 120 pixels that must look the same in every back end. */
export const SCENES: Record<string, (context: KroContext) => KroDisplayable[]> = {
  shapes: context => [
    filled(new KroRect(context, 10, 10, 40, 30)),
    filled(rounded(new KroRect(context, 60, 10, 40, 30), 30, 8)),
    filled(rounded(new KroRect(context, 60, 45, 40, 16), undefined, 8)),
    filled(new KroCircle(context, 130, 25, 15)),
    filled(new KroOval(context, 170, 25, 20, 10)),
    filled(new KroPolygon(context, [10, 110, 30, 60, Number.NaN, 0, 50, 110])),
    filled(new KroArc(context, 80, 85, 25, 15, 30, 250, 'PIE')),
    filled(new KroArc(context, 130, 85, 20, 20, 0, -360, 'CHORD')),
    filled(new KroPath(context, 'M160 60h30v10a10 10 0 0 1-10 10h-20zm0 30l30 0 0 20')),
  ],

  fills: context => [
    filled(new KroRect(context, 5, 5, 50, 30), new KroSolidFill('rgba(255,0,0,0.8)', 0.5)),
    filled(new KroRect(context, 60, 5, 70, 30), new KroLinearGradientFill(30, ['red', 'blue'])),
    filled(new KroRect(context, 135, 5, 60, 30), new KroLinearGradientFill(45, ['red', 'lime'])),
    filled(
      new KroCircle(context, 30, 60, 20),
      new KroLinearGradientFill(90, ['red', 'blue'], [1, 0.2], [0.2, 0.8], [0, 30, 30, 60]),
    ),
    filled(new KroRect(context, 60, 40, 70, 30), new KroRadialGradientFill(['yellow', 'navy'])),
    filled(
      new KroRect(context, 135, 40, 60, 30),
      new KroRadialGradientFill(['yellow', 'navy'], undefined, undefined, 0, 50, 200, [0, 0, 1, 1]),
    ),
    ...['sDUL', 'lC', 'lCh', 'sTCh', 'lDCh'].map((code, i) =>
      filled(new KroRect(context, 5 + i * 38, 80, 35, 35), new KroPatternFill(code, 'green', '#ffeecc')),
    ),
  ],

  strokes: context => [
    hinted(stroked(new KroLine(context, 165.7, 80, 165.7, 115), new KroSolidStroke('black', 1, 1))),
    hinted(stroked(new KroRect(context, 175.3, 85.6, 15, 20), new KroSolidStroke('black', 1, 1))),
    ...[KroStroke.DASHED, KroStroke.DOTTED, KroStroke.DASHED_DOTTED].map((type, i) => {
      const stroke = new KroSolidStroke('blue', 1, 4)
      stroke.setType(type)
      return stroked(new KroPolyline(context, [10, 10 + i * 12, 90, 10 + i * 12, 100, 60]), stroke)
    }),
    stroked(new KroPolygon(context, [120, 60, 150, 10, 180, 60]), new KroSolidStroke('red', 0.5, 8)),
    stroked(
      new KroRect(context, 10, 70, 60, 40),
      new KroLinearGradientStroke(0, ['red', 'blue'], [1, 1], [0, 1], undefined, 6),
    ),
    stroked(new KroLine(context, 90, 80, 150, 110), new KroSolidStroke('#80ff0000', 1, 10)),
    stroked(new KroLine(context, 160, 74.5, 190, 74.5), new KroSolidStroke('black', 1, 1)),
  ],

  markers: context => {
    const xml =
      '<markerDef id="flag" dx="0" dy="0" dw="10" dh="10"><p d="M0 0h10v10z" fc="red"/><p d="M0 0v10h5z"/></markerDef>'
    KroMarkerUtils.createMarkerDef(context, new KroDomXmlParser().parse(xml)!)
    return [0, 1, 2, 3, 4, 5, 6, 7, 'flag'].map((shape, i) => {
      const marker = new KroMarker(context, shape, 10 + (i % 5) * 38, 10 + Math.floor(i / 5) * 50, 30, 40)
      return filled(marker, shape === 'flag' ? undefined : new KroSolidFill('purple', 0.6))
    })
  },

  texts: context => {
    const style = new KroCSSStyle('font-size: 16px; color: navy; font-weight: bold')
    const aligned = new KroText(context, '  in the   middle', 100, 20)
    aligned.alignMiddle()
    aligned.alignCenter()
    const turned = new KroText(context, 'turned', 185, 110)
    turned.setRotatePoint(185, 110)
    turned.setAngle(90)
    const area = new KroTextArea(context)
    area.setX(10)
    area.setY(40)
    area.setMaxWidth(120)
    area.setText('One text of more lines than one')
    for (const text of [aligned, turned, area]) text.setCSSStyle(style)
    const underlined = new KroText(context, 'underlined', 10, 95)
    underlined.setCSSStyle(new KroCSSStyle('font-size: 2em; text-decoration: underline'))
    const outlined = new KroText(context, 'outlined', 10, 5)
    outlined._setHalo('orange', 2)
    return [aligned, turned, area, underlined, outlined]
  },

  groups: context => {
    const clipped = new KroContainer(context)
    const clip = new KroClipPath('scene')
    clip.addRect(0, 0, 60, 60)
    clipped.setClipPath(clip)
    clipped.setTranslateX(20)
    clipped.addChild(filled(new KroCircle(context, 30, 30, 40)))

    const faint = new KroContainer(context)
    faint.setAlpha(0.5)
    const within = filled(new KroRect(context, 0, 0, 30, 30))
    within.setRotation(0.5)
    within.setScaleX(2)
    within.setTranslateX(130)
    within.setTranslateY(20)
    within.setAlpha(0.5)
    faint.addChild(within)

    const hidden = new KroContainer(context)
    hidden.addChild(filled(new KroRect(context, 0, 0, 200, 120)))
    hidden.setVisible(false)

    const enlarged = stroked(new KroRect(context, 2, 8, 3, 2), new KroSolidStroke('green', 1, 1))
    enlarged.setScaleX(10)
    enlarged.setScaleY(10)
    return [clipped, faint, hidden, enlarged]
  },

  shadows: context => {
    const together = new KroContainer(context)
    together.addDrawEffect(new KroShadow('rgba(0,0,0,0.7)', 8, 6, 6, 45))
    together.setTranslateX(110)
    for (const x of [0, 25]) {
      together.addChild(filled(new KroRect(context, x, 10 + x, 40, 40), new KroSolidFill('gold')))
    }
    const apart = [0, 90, 180].map((angle, i) => {
      const rect = filled(new KroRect(context, 15 + i * 35, 20 + i * 30, 25, 20), new KroSolidFill('orange'))
      rect.setStroke(new KroSolidStroke('blue', 1, 6))
      rect.addDrawEffect(new KroShadow('rgba(0,0,0,0.7)', 8, 6, 6, angle))
      return rect
    })
    return [together, ...apart]
  },

  'translucent groups': context => {
    const black = new KroSolidFill('black')
    const group = new KroContainer(context)
    group.setAlpha(0.5)
    for (const at of [5, 25, 45]) group.addChild(filled(new KroRect(context, at, at, 50, 50), black))
    const within = new KroContainer(context)
    within.setAlpha(0.5)
    within.setTranslateX(20)
    for (const at of [5, 25]) within.addChild(filled(new KroRect(context, 80 + at, at, 50, 50), black))
    group.addChild(within)
    return [group]
  },

  'translucent shapes with shadows': context =>
    [0.4, 0.6].flatMap((alpha, i) => {
      const place = (x: number) => new KroRect(context, x, 10 + i * 55, 40, 35)
      const faint = filled(place(10), new KroSolidFill('orange'))
      faint.setAlpha(alpha)
      const bordered = stroked(
        filled(place(75), new KroSolidFill('orange')),
        new KroSolidStroke('blue', 1, 6),
      )
      bordered.setAlpha(alpha)
      const glassy = filled(place(140), new KroSolidFill('orange', alpha))
      for (const rect of [faint, bordered, glassy]) {
        rect.addDrawEffect(new KroShadow('rgba(0,0,0,0.9)', 12, 4, 4, 45))
      }
      return [faint, bordered, glassy]
    }),
}

function filled<Shape extends KroShape>(
  shape: Shape,
  fill: KroFill | undefined = new KroSolidFill('teal'),
): Shape {
  shape.setFill(fill)
  return shape
}

function stroked<Shape extends KroShape>(shape: Shape, stroke: KroStroke): Shape {
  shape.setStroke(stroke)
  return shape
}

function hinted<Shape extends KroShape>(shape: Shape): Shape {
  shape.setPixelHinting(true)
  return shape
}

function rounded(rect: KroRect, rx: number | undefined, ry: number): KroRect {
  if (rx) rect.setRx(rx)
  rect.setRy(ry)
  return rect
}
