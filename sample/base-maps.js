/** Shows each layer of each base map with everything in its file: areas, names with their boxes, and cities. */

const layers = await (await fetch('maps/layers.json')).json()
const select = document.querySelector('select')
for (const [map, names] of Object.entries(layers)) {
  for (const layer of names) select.add(new Option(`${map}, ${layer}`, `${map} ${layer}`))
}
select.onchange = show
await show()

async function show() {
  const [basemap, layer] = select.value.split(' ')
  const load = name =>
    import(`./js/thematicMap/basemaps/KroBaseMap${capitalize(basemap)}${capitalize(name)}.js`)
  await Promise.all([load(layer), load('cities')])

  const surface = KroSvgUtils.createSvgDocument()
  surface.style.height = '75vh'
  document.querySelector('main').replaceChildren(surface)
  const { clientWidth: width, clientHeight: height } = surface
  const context = new KroSvgContext(surface)
  const map = KroZovThematicMap.newInstance(context, null, null, {
    basemap,
    layers: [{ layer, type: 'area' }],
    tooltipDisplay: 'auto',
  })
  context.getStage().addChild(map)
  const cities = Object.keys(KroBaseMapManager.getAreaPaths(basemap, 'cities'))
  const data = cities.map(location => ({ type: 'marker', location, color: '#d6336c', clientId: location }))
  map.render({ dataLayers: [{ id: 'cities', associatedLayer: 'cities', data }] }, width, height)

  // Counties have no boxes.
  const boxes = Object.values(KroBaseMapManager.getAreaLabelInfo(basemap, layer) ?? {})
  const ground = map._tmap.getPanZoomCanvas().getContentPane()
  for (const [inside, ...beside] of boxes) {
    ground.addChild(newBox(context, inside, '#ffd43b'))
    for (const [box] of beside) ground.addChild(newBox(context, box, '#40c057'))
  }
}

function newBox(context, box, color) {
  const rect = new KroRect(context, ...box)
  rect.setFill(new KroSolidFill(color, 0.4))
  rect.setMouseEnabled(false)
  return rect
}

function capitalize(name) {
  return name.charAt(0).toUpperCase() + name.slice(1)
}
