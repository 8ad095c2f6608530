import { addExample } from './examples.js'

/** Pictures that respond to a finger, a mouse and the keyboard. */
const EXAMPLES = {
  'Selecting and asking'(context, stage) {
    // Only what is painted can be touched. A tap on the background clears the selection.
    const background = new KroRect(context, 0, 0, 326, 180)
    background.setFill(new KroSolidFill('#f8f9fa'))
    stage.addChild(background)
    const said = new KroText(context, 'Tap, hold, or slide over the markers', 16, 168)
    said.setFontSize(12)
    stage.addChild(said)

    // An event manager turns input into selections and the like, and notifies the owner.
    const events = new KroEventManager(context, event => {
      said.setText(`Selected: ${event.getSelection().join(', ') || 'nothing'}`)
    })
    events.setSelectionHandler(new KroSelectionHandler('m'))
    events.addListeners(stage)

    // Each shape stands for an object. Here the marker itself is that object, and it has a tip.
    const harvest = { Apples: 120, Pears: 80, Plums: 45, Cherries: 60 }
    Object.entries(harvest).forEach(([name, boxes], i) => {
      const marker = new KroMarker(context, KroMarker.CIRCLE, 20 + i * 74, 50, 56, 56, name)
      marker.setFill(new KroSolidFill('#4dabf7'))
      marker.setDataColor('#4dabf7')
      marker.setSelectable(true)
      marker.getDatatip = () => `${name}: ${boxes} boxes`
      stage.addChild(marker)
      events.associate(marker, marker)
    })
  },

  'Menus, and popups of the page'(context, stage) {
    const said = new KroText(context, 'Hold a finger on a square and lift it, or click right', 16, 168)
    said.setFontSize(12)
    stage.addChild(said)
    const events = new KroEventManager(context, event => said.setText(describe(event)))
    events.setSelectionHandler(new KroSelectionHandler())
    events.addListeners(stage)

    const menus = new KroXmlParser(context).parse(`
      <menus t="contextMenu" id="fruitMenu">
        <menu i="0,1,2"/>
        <items>
          <item t="Open" id="open"/>
          <item t="Show on the map" d="map"/>
          <item t="Delete" id="delete" di="true" sb="true"/>
        </items>
      </menus>`)
    const handler = new KroContextMenuHandler(context)
    handler.add(menus)
    events.setContextMenuHandler(handler)

    ;['#51cf66', '#fcc419'].forEach((color, i) => {
      const square = new KroMarker(context, KroMarker.SQUARE, 70 + i * 110, 40, 70, 70, `Field ${i + 1}`)
      square.setFill(new KroSolidFill(color))
      square.setDataColor(color)
      square.setSelectable(true)
      square.getTooltip = () => 'Lift the finger for the menu'
      square.getShowPopupBehaviors = () => [new KroShowPopupBehavior('details', 'click')]
      stage.addChild(square)
      events.associate(square, square)
    })

    function describe(event) {
      const type = event.getType()
      if (type === 'selection') return `Selected: ${event.getSelection()}`
      if (type === 'showPopup') return `The page opens "${event.getShowPopupBehavior().getPopupId()}"`
      if (type === 'contextMenu') return `The page opens "${event.getMenuId()}"`
      return `Chosen: ${event.getClientId() ?? event.getDestination()}`
    }
  },

  'A value to drag'(context, stage) {
    const said = new KroText(context, 'Press a bar, and let go where you like', 16, 168)
    said.setFontSize(12)
    stage.addChild(said)
    const onChange = event => {
      said.setText(`From ${Math.round(event.getOldValue())} to ${Math.round(event.getNewValue())}`)
    }
    const draw = (options, data, y) => {
      const own = { readOnly: false, labelDisplay: 'on', animationOnDisplay: 'auto' }
      const gauge = KroStatusMeterGauge.newInstance(context, onChange, null, { ...own, ...options })
      gauge.setTranslateX(16)
      gauge.setTranslateY(y)
      stage.addChild(gauge)
      gauge.render(data, 290, 40)
    }
    const thresholds = [{ maxValue: 30 }, { maxValue: 70 }, {}]
    draw({}, { value: 65, minValue: 0, maxValue: 100, thresholds, tooltip: 'Charge' }, 20)
    draw({ color: '#1c7ed6' }, { value: -200, minValue: -500, maxValue: 500, tooltip: 'Balance' }, 90)
  },

  'A dial with pictures of its own'(context, stage) {
    const picture = (width, height, shapes) => {
      const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${shapes}</svg>`
      return { source: `data:image/svg+xml,${encodeURIComponent(svg)}`, width, height }
    }
    const face = picture(
      200,
      200,
      `<circle cx="100" cy="100" r="97" fill="#fff" stroke="#ced4da" stroke-width="6"/>
        <circle cx="100" cy="100" r="80" fill="none" stroke="#4dabf7" stroke-width="10" pathLength="8"
          stroke-dasharray="6 2" transform="rotate(135 100 100)"/>`,
    )
    const needle = picture(20, 100, '<path d="M10,0 L17,90 a7,7 0 0 1 -14,0 z" fill="#e03131"/>')

    // Positions on the face and the needle are in pixels of their pictures.
    const options = {
      background: {
        images: [face],
        startAngle: 225,
        angleExtent: 270,
        indicatorLength: 0.8,
        metricLabelBounds: { x: 60, y: 140, width: 80, height: 30 },
      },
      indicator: { images: [needle], anchorX: 10, anchorY: 90 },
      labelDisplay: 'on',
      labelStyle: 'font-size: 16px; color: #495057',
      animationOnDisplay: 'auto',
      readOnly: false,
    }
    const gauge = KroDialGauge.newInstance(context, null, null, options)
    gauge.setTranslateX(75)
    stage.addChild(gauge)
    gauge.render({ value: 70, minValue: 0, maxValue: 120, tooltip: 'Speed' }, 170, 170)
  },

  'A scrollbar that zooms'(context, stage) {
    const view = new KroContainer(context)
    const window = new KroClipPath('view')
    window.addRect(20, 10, 280, 120)
    view.setClipPath(window)
    stage.addChild(view)
    const hills = new KroPath(context, 'M0,120 q70,-160 140,-40 t140,-40 v80 z')
    hills.setFill(new KroLinearGradientFill(90, ['#2b8a3e', '#b2f2bb']))
    view.addChild(hills)

    const scrollbar = new KroScrollbar(context, 20, 145, 280, 15, true, true)
    stage.addChild(scrollbar)
    // The scrollbar only recognises fingers if an event manager is listening.
    new KroEventManager(context).addListeners(stage)
    const show = () => {
      const zoom = scrollbar.getScrollAreaLength() / scrollbar.getThumbLength()
      const start = scrollbar.getThumbStart() - scrollbar.getScrollAreaStart()
      hills.setScaleX(zoom)
      hills.setTranslateX(20 - (start / scrollbar.getScrollAreaLength()) * 280 * zoom)
      hills.setTranslateY(10)
    }
    scrollbar.addEventListener(KroScrollbarEvent.SB_MOVE, show)
    scrollbar.addEventListener(KroScrollbarEvent.SB_RESIZE, show)
    scrollbar.setThumbStartAndLength(60, 140)
    show()
  },
}

for (const [name, draw] of Object.entries(EXAMPLES)) {
  const svg = KroSvgUtils.createSvgDocument()
  addExample(name, draw).append(svg)
  const context = new KroSvgContext(svg)
  draw(context, context.getStage())
}
