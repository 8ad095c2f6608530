import { addExample } from './examples.js'

/**
 * Each example draws on a stage of 320 by 180. The source of the function is shown beside the picture, so it contains
 * everything that it needs.
 */
const EXAMPLES = {
  'A chart in a few lines'(context, stage) {
    const sales = [38, 64, 52, 89, 71, 104]
    const bars = sales.map((value, i) => {
      const bar = new KroRect(context, 24 + i * 47, 150 - value, 34, value)
      bar.setFill(new KroLinearGradientFill(90, ['#1c7ed6', '#4dabf7']))
      stage.addChild(bar)

      const label = new KroText(context, String(value), 41 + i * 47, 145 - value)
      label.setFontSize(12)
      label.alignMiddle()
      label.alignBottom()
      stage.addChild(label)
      return bar
    })
    const axis = new KroLine(context, 12, 150.5, 308, 150.5)
    axis.setStroke(new KroSolidStroke('#adb5bd'))
    stage.addChild(axis)

    // Each bar grows from the axis, a little later than the one before.
    bars.forEach((bar, i) => {
      const animator = new KroAnimator(context, 0.6, i * 0.08, KroEasing.cubicOut)
      const [y, height] = [bar.getY(), bar.getHeight()]
      bar.setY(150)
      bar.setHeight(0)
      animator.addProp(KroAnimator.TYPE_NUMBER, bar, bar.getY, bar.setY, y)
      animator.addProp(KroAnimator.TYPE_NUMBER, bar, bar.getHeight, bar.setHeight, height)
      animator.play()
    })
  },

  Shapes(context, stage) {
    const shapes = [
      new KroRect(context, 12, 14, 62, 62),
      new KroCircle(context, 122, 45, 32),
      new KroOval(context, 200, 45, 36, 22),
      new KroPolygon(context, [277, 12, 308, 76, 246, 76]),
      new KroArc(context, 43, 134, 32, 32, 35, 290, KroArc.PIE),
      new KroArc(context, 122, 134, 32, 32, 0, 220, KroArc.CHORD),
      new KroPath(context, 'M168,134 c0,-42 32,-42 32,0 s32,42 32,0'),
      new KroPolyline(context, [250, 160, 266, 118, 284, 144, 306, 106]),
    ]
    const colors = ['#4dabf7', '#ff922b', '#51cf66', '#f06595', '#fcc419', '#845ef7', '#20c997', '#ff6b6b']
    shapes.forEach((shape, i) => {
      const isLine = i > 5
      if (isLine) shape.setStroke(new KroSolidStroke(colors[i], 1, 4))
      else shape.setFill(new KroSolidFill(colors[i]))
      stage.addChild(shape)
    })
    shapes[0].setCornerRadius(10)
  },

  'Fills and strokes'(context, stage) {
    const fills = [
      new KroSolidFill('#1c7ed6', 0.4),
      new KroLinearGradientFill(45, ['#845ef7', '#f06595']),
      new KroRadialGradientFill(['#fff3bf', '#f08c00']),
      new KroPatternFill(KroPatternFill.LG_DIAG_UP_RT, '#2b8a3e', '#d3f9d8'),
    ]
    fills.forEach((fill, i) => {
      const rect = new KroRect(context, 12 + i * 76, 14, 66, 66)
      rect.setFill(fill)
      stage.addChild(rect)
    })

    const types = [KroStroke.SOLID, KroStroke.DASHED, KroStroke.DOTTED, KroStroke.DASHED_DOTTED]
    types.forEach((type, i) => {
      const stroke = new KroSolidStroke('#495057', 1, 3)
      stroke.setType(type)
      const line = new KroLine(context, 12, 104 + i * 18, 306, 104 + i * 18)
      line.setStroke(stroke)
      stage.addChild(line)
    })
  },

  'Markers that can be selected'(context, stage) {
    const types = [
      KroMarker.CIRCLE,
      KroMarker.SQUARE,
      KroMarker.DIAMOND,
      KroMarker.TRIANGLE_UP,
      KroMarker.TRIANGLE_DOWN,
      KroMarker.PLUS,
      KroMarker.ROUNDED_RECTANGLE,
      KroMarker.HUMAN,
    ]
    const colors = ['#4dabf7', '#ff922b', '#51cf66', '#f06595', '#fcc419', '#845ef7', '#20c997', '#ff6b6b']
    types.forEach((type, i) => {
      const marker = new KroMarker(context, type, 24 + (i % 4) * 76, 24 + Math.floor(i / 4) * 80, 44, 44)
      marker.setFill(new KroSolidFill(colors[i]))
      marker.setDataColor(colors[i])
      marker.setSelectable(true)
      marker.addEventListener('click', event => {
        marker.setSelected(!marker.isSelected())
        event.stopPropagation()
      })
      marker.addEventListener('mouseover', () => marker.showHoverEffect())
      marker.addEventListener('mouseout', () => marker.hideHoverEffect())
      stage.addChild(marker)
    })
  },

  Texts(context, stage) {
    const title = new KroText(context, 'Cut where the space ends, with an ellipsis', 12, 12)
    title.setCSSStyle(new KroCSSStyle('font-size: 16px; font-weight: bold; color: #1c7ed6'))
    stage.addChild(title)
    title.setMaxWidth(240)

    const area = new KroTextArea(context, 12, 46)
    area.setCSSStyle(new KroCSSStyle('font-size: 13px; color: #495057'))
    area.setMaxLines(4)
    stage.addChild(area)
    area.setMaxWidth(150)
    area.setText(
      'A text area wraps its text between words and keeps to a number of lines, whatever it is given.',
    )

    const formatted = new KroTextFormatted(context, 0, 0)
    formatted.setTranslateX(180)
    formatted.setTranslateY(46)
    formatted.setFontSize(13)
    formatted.setText('Some <b>bold</b> markup<ul><li>one</li><li>two</li></ul>')
    stage.addChild(formatted)

    const turned = new KroText(context, 'Turned', 300, 166)
    turned.setFontSize(13)
    turned.setRotatePoint(300, 166)
    turned.setAngle(90)
    stage.addChild(turned)
  },

  'Draw effects'(context, stage) {
    const effects = {
      shadow: new KroShadow(),
      'inner shadow': new KroShadow('rgba(0,0,0,0.7)', 3, 6, 6, 45, 1, 1, true),
      glow: new KroGlow('#fcc419', 18, 18, 2),
      'inner glow': new KroGlow('#d0ebff', 10, 10, 3, 1, true),
      bevel: new KroBevel(3, 45, undefined, undefined, 4, 4, 1, 1, KroBevel.TYPE_INNER),
    }
    Object.entries(effects).forEach(([name, effect], i) => {
      const [x, y] = [62 + (i % 3) * 98, 46 + Math.floor(i / 3) * 86]
      const circle = new KroCircle(context, x, y, 26)
      circle.setFill(new KroSolidFill('#339af0'))
      circle.addDrawEffect(effect)
      stage.addChild(circle)

      const label = new KroText(context, name, x, y + 32)
      label.setFontSize(12)
      label.alignMiddle()
      stage.addChild(label)
    })
  },

  'Effects that follow their objects'(context, stage) {
    // A bar without height gets a shadow, which grows with it.
    const bar = new KroRect(context, 24, 160, 48, 0)
    bar.setFill(new KroSolidFill('#ff922b'))
    bar.addDrawEffect(new KroShadow())
    stage.addChild(bar)
    const growth = new KroAnimator(context, 1)
    growth.addProp(KroAnimator.TYPE_NUMBER, bar, bar.getY, bar.setY, 30)
    growth.addProp(KroAnimator.TYPE_NUMBER, bar, bar.getHeight, bar.setHeight, 130)
    growth.play()

    // A group that is empty at first gets a glow, which grows with it, too.
    const group = new KroContainer(context)
    group.addDrawEffect(new KroGlow('#f06595', 18, 18, 2))
    stage.addChild(group)
    for (let i = 0; i < 3; i++) {
      const dot = new KroCircle(context, 130 + i * 30, 60 + i * 30, 14)
      dot.setFill(new KroSolidFill('#845ef7'))
      group.addChild(dot)
    }

    const line = new KroLine(context, 0, 0, 80, 0)
    line.setStroke(new KroSolidStroke('#1c7ed6', 1, 6))
    line.setTranslateX(226)
    line.setTranslateY(50)
    line.addDrawEffect(new KroShadow())
    stage.addChild(line)

    // Hovering gives the stroke blunt corners, which disappear with the hover effect.
    const triangle = new KroSelectablePolygon(context, [232, 150, 266, 96, 300, 150])
    triangle.setFill(new KroSolidFill('#ffe066'))
    triangle.setStroke(new KroSolidStroke('#2b8a3e', 1, 8))
    triangle.addEventListener('mouseover', () => triangle.showHoverEffect())
    triangle.addEventListener('mouseout', () => triangle.hideHoverEffect())
    triangle.addDrawEffect(new KroShadow())
    stage.addChild(triangle)
    triangle.showHoverEffect()
    triangle.hideHoverEffect()
  },

  'Clipped and turned'(context, stage) {
    const window = new KroClipPath('window')
    window.addRect(70, 20, 180, 140)
    const view = new KroContainer(context)
    view.setClipPath(window)
    stage.addChild(view)

    // The stripes turn, but the window through which they are seen does not.
    const stripes = new KroContainer(context)
    for (let x = -100; x < 100; x += 20) {
      const stripe = new KroRect(context, x, -120, 10, 240)
      stripe.setFill(new KroSolidFill(x % 40 ? '#ff922b' : '#f06595'))
      stripes.addChild(stripe)
    }
    stripes.setTranslateX(160)
    stripes.setTranslateY(90)
    view.addChild(stripes)
    const turn = new KroCustomAnimation(context, stripes, 4)
    turn
      .getAnimator()
      .addProp(KroAnimator.TYPE_NUMBER, stripes, stripes.getRotation, stripes.setRotation, Math.PI)
    turn.play()
  },

  'Axes of numbers, groups and times'(context, stage) {
    const draw = (position, data, x, y, width, height) => {
      const options = { position, startGroupOffset: 0.5, endGroupOffset: 0.5 }
      const axis = KroAxis.newInstance(context, null, null, options)
      stage.addChild(axis)
      axis.render(data, width, height, x, y)
      return axis.__getInfo()
    }
    const orders = { title: 'Orders', minDataValue: 0, maxDataValue: 9 }
    const [from, to] = [new Date(2026, 0, 1), new Date(2026, 5, 1)]
    const times = { timeAxisType: 'enabled', minDataValue: from.getTime(), maxDataValue: to.getTime() }
    const numbers = draw('left', orders, 8, 16, 42, 84)
    const groups = draw('bottom', { groups: ['North', 'East', 'South', 'West'] }, 56, 106, 240, 14)
    draw('bottom', times, 56, 146, 240, 14)

    // The info of an axis has its grid lines and the position of each value.
    for (const line of numbers.getGridLines(context)) {
      line.setX1(56)
      line.setX2(296)
      stage.addChild(line)
    }
    for (const [i, value] of [6.5, 3, 9, 4.5].entries()) {
      const top = numbers.getCoordAt(value)
      const bar = new KroRect(context, groups.getCoordAt(i) - 15, top, 30, numbers.getBaselineCoord() - top)
      bar.setFill(new KroSolidFill('#4dabf7'))
      stage.addChild(bar)
    }
  },

  'A legend that hides and shows'(context, stage) {
    const colors = { Apples: '#e03131', Pears: '#94d82d', Plums: '#845ef7', Oranges: '#fd7e14' }
    const circles = Object.values(colors).map((color, i) => {
      const circle = new KroCircle(context, 60 + i * 66, 62, 26)
      circle.setFill(new KroSolidFill(color))
      stage.addChild(circle)
      return circle
    })

    const onEvent = event => {
      const circle = circles[Object.keys(colors).indexOf(event.getCategory())]
      circle.setVisible(event.getType() === KroHideShowCategoryEvent.TYPE_SHOW)
    }
    const options = { hideAndShowBehavior: 'withoutRescale' }
    const legend = KroLegend.newInstance(context, onEvent, null, options)
    const items = Object.keys(colors).map(name => ({ id: name, text: name, color: colors[name] }))
    const data = { title: 'Tap a name', sections: [{ items }] }
    const { width, height } = legend.getPreferredSize(data, 300, 60)
    legend.render(data, width, height)
    legend.setTranslateX((320 - width) / 2)
    legend.setTranslateY(112)
    stage.addChild(legend)

    // Otherwise these taps would reach the picture, which would be drawn again.
    legend.addEventListener('click', event => event.stopPropagation())
  },

  'Lamps that tell a range'(context, stage) {
    // Thresholds without colours are red, yellow and green.
    const thresholds = [{ maxValue: 30 }, { maxValue: 70 }, {}]
    const draw = (options, data, x, y) => {
      const gauge = KroLedGauge.newInstance(context, null, null, { animationOnDisplay: 'zoom', ...options })
      gauge.setTranslateX(x)
      gauge.setTranslateY(y)
      stage.addChild(gauge)
      gauge.render({ minValue: 0, maxValue: 100, thresholds, ...data }, 64, 64)
    }
    const labels = { labelDisplay: 'on', labelStyle: 'font-size: 16px; color: #fff' }
    for (const [i, value] of [12, 30, 55, 91].entries()) draw(labels, { value }, 16 + i * 75, 18)
    draw({ type: 'rectangle' }, { value: 91 }, 16, 98)
    draw({ type: 'diamond' }, { value: 55 }, 91, 98)
    draw({ type: 'triangle' }, { value: 12, rotation: 270 }, 166, 98)
    draw({ type: 'arrow' }, { value: 91, rotation: 90 }, 241, 98)
  },

  'Trends in the lines of a list'(context, stage) {
    const draw = (name, options, items, y) => {
      const title = new KroText(context, name, 16, y + 14)
      title.setFontSize(14)
      title.alignCenter()
      stage.addChild(title)
      const chart = KroSparkChart.newInstance(context, null, null, options)
      chart.setTranslateX(110)
      chart.setTranslateY(y)
      stage.addChild(chart)
      chart.render({ items }, 190, 28)
    }
    const visits = [20, 25, 15, 10, 18, 15, 20, 15, 25, 30, 20, 18, 25, 28, 30]
    draw('Visits', { highColor: '#2f9e44', lowColor: '#e03131' }, visits, 12)
    draw('Sales', { type: 'area', color: '#1c7ed6' }, visits.toReversed(), 54)
    draw('Orders', { type: 'bar', axisScaledFromBaseline: 'on', lastColor: '#fd7e14' }, visits, 96)
    const temperatures = visits.map((value, i) => ({ floatValue: value / 2, value: value / 2 + i }))
    draw('Warmth', { type: 'floatingBar', color: '#f06595' }, temperatures, 138)
  },

  Animations(context, stage) {
    const card = (x, color) => {
      const rect = new KroRect(context, x, 50, 60, 80)
      rect.setCornerRadius(8)
      rect.setFill(new KroSolidFill(color))
      stage.addChild(rect)
      return rect
    }
    const bounds = new KroRectangle(166, 50, 60, 80)
    const all = new KroParallelPlayable(
      context,
      new KroAnimFadeIn(context, card(16, '#4dabf7'), 1),
      new KroAnimMoveBy(context, card(92, '#ff922b'), new KroPoint(0, -30), 1),
      new KroAnimScaleFadeIn(context, card(166, '#51cf66'), bounds, KroBaseAnimation.DIR_C, 0.1, 1),
      new KroAnimFlipIn(context, card(244, '#845ef7'), undefined, undefined, 1),
    )
    all.play()
  },
}

function show(name, draw) {
  const host = addExample(name, draw)
  const drawAgain = () => {
    const context = onCanvas.checked ? newCanvasContext(host) : newSvgContext(host)
    draw(context, context.getStage())
  }
  host.addEventListener('click', drawAgain)
  onCanvas.addEventListener('change', drawAgain)
  drawAgain()
}

function newSvgContext(host) {
  const svg = KroSvgUtils.createSvgDocument()
  svg.setAttribute('viewBox', '0 0 320 180')
  host.replaceChildren(svg)
  return new KroSvgContext(svg)
}

/** A canvas shows changes only on request. Here it is asked on every frame, since some pictures move. */
function newCanvasContext(host) {
  const scale = (host.clientWidth * devicePixelRatio) / 320
  const canvas = KroCanvasUtils.createCanvasDocument(320 * scale, 180 * scale)
  host.replaceChildren(canvas)
  const context = new KroCanvasContext(canvas)
  context.getStage().setScaleX(scale)
  context.getStage().setScaleY(scale)
  const paint = () => {
    if (!canvas.isConnected) return
    context.queueRender()
    requestAnimationFrame(paint)
  }
  paint()
  return context
}

const onCanvas = document.querySelector('#canvas')
for (const [name, draw] of Object.entries(EXAMPLES)) show(name, draw)
