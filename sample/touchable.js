import { addExample } from './examples.js'

/** Pictures that answer their user: try them with a finger, with a mouse and with a keyboard. */
const EXAMPLES = {
  'Selecting and asking'(context, stage) {
    // Whatever is to be touched has to be painted: here a tap clears the selection.
    const background = new KroRect(context, 0, 0, 326, 180)
    background.setFill(new KroSolidFill('#f8f9fa'))
    stage.addChild(background)
    const said = new KroText(context, 'Tap, hold, or slide over the markers', 16, 168)
    said.setFontSize(12)
    stage.addChild(said)

    // An event manager turns input into what the user means, and tells the owner.
    const events = new KroEventManager(context, event => {
      said.setText(`Selected: ${event.getSelection().join(', ') || 'nothing'}`)
    })
    events.setSelectionHandler(new KroSelectionHandler('m'))
    events.addListeners(stage)

    // Each shape stands for an object. Here the marker itself is that object, and has a tip.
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
    // Fingers are told apart where an event manager listens.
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
