import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { KroAgent, KroColorUtils, KroSelectionEvent, KroStyleUtils } from '#toolkit'
import { finger, mouse } from '../../page/gestures/test-support.ts'
import { clearPage, testDrawing } from '../svg/test-drawing.ts'
import '../legend/index.ts'
import { KroBaseMapManager, KroZovThematicMap, type MapDataItem, type MapDataLayer } from './index.ts'

const square = (x: number) => `M${x} 0h100v100h-100Z`
const half = (x: number) => `M${x} 0h50v100h-50Z`

beforeEach(() => {
  const { registerBaseMapLayer } = KroBaseMapManager
  registerBaseMapLayer(
    'house',
    'flats',
    { A: ['A', 'Left'], B: ['B', 'Middle'], C: ['C', 'Right'] },
    { A: square(0), B: square(100), C: square(200) },
    null,
    // The middle area is too narrow for its name.
    {
      A: [[0, 0, 100, 100]],
      B: [
        [100, 0, 10, 100],
        [
          [100, 110, 100, 20],
          [150, 100, 150, 110],
        ],
      ],
      C: [[200, 0, 100, 100]],
    },
    0,
  )
  registerBaseMapLayer(
    'house',
    'rooms',
    { A1: [null, 'Hall'], A2: [null, 'Bath'] },
    { A1: half(0), A2: half(50) },
    { A: 'A1,A2' },
    null,
    1,
  )
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  document.body.style.height = ''
  clearPage()
})

const LAYERS = ['rooms', 'flats'].map(layer => ({ layer, type: 'area' as const }))

const RED = '#ff0000'
const BLUE = '#0000ff'

const area = (location: string, color: string, more: Partial<MapDataItem> = {}): MapDataItem => ({
  type: 'area',
  location,
  color,
  _rowKey: location,
  clientId: `item ${location}`,
  ...more,
})

/** Returns a map of three squares, and functions that read what it shows. */
function show(options: object = {}) {
  const { context, stage, root } = testDrawing()
  const heard: unknown[] = []
  const hear = (event: unknown) => {
    if (event instanceof KroSelectionEvent)
      heard.push([event.getParamValue('clientId'), event.getSelection()])
  }
  const map = KroZovThematicMap.newInstance(context, hear, null, {
    basemap: 'house',
    layers: LAYERS,
    ...options,
  })
  stage.addChild(map)
  const areas = () => [...root.querySelectorAll('path')]
  return {
    map,
    heard,
    draw: (data: MapDataItem[], layer: Partial<MapDataLayer> = {}, width = 300, height = 200) =>
      map.render({ dataLayers: [{ id: 'data', associatedLayer: 'flats', ...layer, data }] }, width, height),
    find: (color: string) => areas().filter(path => path.getAttribute('fill') === color),
    colors: () =>
      areas()
        .map(path => path.getAttribute('fill'))
        .sort(),
    names: () => Array.from(root.querySelectorAll('text'), text => text.textContent).sort(),
  }
}

/** The colour of areas without data. */
const GROUND = '#B8CDEC'

test('new data update only what differs, and uncovered areas get their base colour back', () => {
  const { draw, find, colors } = show()
  draw([area('A', RED), area('B', BLUE)])
  expect(colors()).toEqual([BLUE, GROUND, RED].sort())
  const [red] = find(RED)
  draw([area('C', '#00ff00'), area('A', RED)])
  expect(colors()).toEqual(['#00ff00', GROUND, RED].sort())
  expect(find(RED)[0]).toBe(red)
  draw([])
  expect(colors()).toEqual([GROUND, GROUND, GROUND])
})

test('the hover outline of an area is removed with its data', async () => {
  const { draw, find, colors } = show()
  draw([area('A', RED)])
  await mouse.move(find(RED)[0]!)
  expect(colors()).toEqual([GROUND, GROUND, RED, 'none'].sort())
  draw([])
  expect(colors()).toEqual([GROUND, GROUND, GROUND])
})

test('a click outlines only the clicked area', async () => {
  const { draw, find } = show()
  draw([area('A', RED), area('B', BLUE)], { dataSelection: 'single' })
  await mouse.click(find(RED)[0]!)
  expect(find('none').map(path => path.getAttribute('d'))).toEqual([square(0)])
})

test('the border of a selected area is narrower while the area is small, so that its colour is visible', () => {
  const { draw, find } = show({ selectStyle: 'border-width: 2px' })
  const borders = [300, 60, 300].map(width => {
    draw([area('A', RED)], { dataSelection: 'single', selectedRowKeys: 'A' }, width, width)
    const [red] = find(RED)
    return (Number(red!.getAttribute('stroke-width')) * red!.getScreenCTM()!.a).toFixed(1)
  })
  expect(borders).toEqual(['2.0', '0.7', '2.0'])
})

test("the user's selection is kept until the data specify another one", async () => {
  const { draw, heard, find } = show()
  const selected = () => [RED, BLUE].filter(color => find(color)[0]!.getAttribute('stroke') === '#000000')
  const data = () => [area('A', RED), area('B', BLUE)]
  const layer = { dataSelection: 'single', selectedRowKeys: 'A' } as const
  draw(data(), layer)
  expect(selected()).toEqual([RED])

  await mouse.click(find(BLUE)[0]!)
  expect([selected(), heard]).toEqual([[BLUE], [['data', ['B']]]])
  draw([...data(), area('C', '#00ff00')], layer)
  expect(selected()).toEqual([BLUE])
  draw(data(), { ...layer, selectedRowKeys: ['A'] })
  expect(selected()).toEqual([BLUE])
  draw(data(), { ...layer, selectedRowKeys: [] })
  expect(selected()).toEqual([])
})

test('one finger moves the map, two zoom it, and a tap selects', async () => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const { map, draw, heard, find } = show()
  draw([area('B', RED)], { dataSelection: 'single' })
  const lift = async () => {
    await finger.lift()
    vi.advanceTimersByTime(1)
  }
  const canvas = map._tmap.getPanZoomCanvas()
  const [zoom, x, y] = [canvas.getZoom(), canvas.getPanX(), canvas.getPanY()]
  await finger.press({ x: 150, y: 100 })
  for (const step of [10, 20, 30]) await finger.move({ x: 150 + step, y: 100 + step })
  await lift()
  expect([canvas.getZoom(), canvas.getPanX(), canvas.getPanY()]).toEqual([
    zoom,
    expect.closeTo(x + 30),
    expect.closeTo(y + 30),
  ])

  const fingersAt = (distance: number) => [
    { x: 180 - distance, y: 130 },
    { x: 180 + distance, y: 130 },
  ]
  await finger.press(...fingersAt(40))
  for (const distance of [42, 60, 84]) await finger.move(...fingersAt(distance))
  await lift()
  expect([canvas.getZoom(), heard]).toEqual([expect.closeTo(2 * zoom), []])

  await finger.press(find(RED)[0]!)
  await lift()
  expect(heard).toEqual([['data', ['B']]])
})

test('on a map that cannot be moved, a finger scrolls the page', async () => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  const { draw } = show({ panning: 'none' })
  draw([])
  document.body.style.height = '5000px'
  // A busy browser may miss a short move.
  await vi.waitFor(async () => {
    await finger.press({ x: 150, y: 150 })
    for (const y of [120, 90, 60]) await finger.move({ x: 150, y })
    await finger.lift()
    expect(window.scrollY).toBeGreaterThan(0)
  })
  window.scrollTo(0, 0)
})

test('drilling replaces an area by those within it, and drilling up restores it with its name', async () => {
  const { map, draw, colors, names } = show()
  draw([area('A', RED), area('B', BLUE)], { disclosedRowKeys: 'A' }, 600, 400)
  expect(colors()).toEqual([BLUE, GROUND, GROUND, GROUND, 'none'].sort())
  expect(names()).toEqual(['Bath', 'Hall', 'Middle', 'Right'])
  map._tmap.drillUp()
  expect(colors()).toEqual([BLUE, GROUND, RED].sort())
  expect(names()).toEqual(['Left', 'Middle', 'Right'])
})

test('items can be placed at 0, and are not drawn without a place', () => {
  const { draw, find } = show()
  const marker = (color: string, place: object): MapDataItem => ({
    type: 'marker',
    shape: 'square',
    color,
    ...place,
  })
  draw([marker(RED, { x: 0, y: 0 }), marker(BLUE, {}), marker('#00ff00', { location: 'C' })])
  expect([find(RED), find(BLUE)].map(all => all.length)).toEqual([1, 0])
})

test('the initial view shows the data that are on the map, whatever else there is', () => {
  const whole = { A: 'M0 0h8000v5000h-8000Z' }
  KroBaseMapManager.registerBaseMapLayer('africa', 'flats', null, whole, null, null, 0)
  const viewOf = (...places: [x: number, y: number][]) => {
    const { map, draw } = show({ basemap: 'africa', initialZooming: 'auto' })
    draw(places.map(([x, y], i) => ({ type: 'marker', x, y, _rowKey: i, clientId: `${i}` })))
    const canvas = map._tmap.getPanZoomCanvas()
    return [canvas.getZoom(), canvas.getPanX(), canvas.getPanY()]
  }
  const [nairobi, kigali] = [
    [36.8, -1.3],
    [30.1, -1.9],
  ] as [number, number][]
  const [london, southPole] = [
    [-0.1, 51.5],
    [0, -90],
  ] as [number, number][]
  expect(viewOf(nairobi!, kigali!, london!, southPole!)).toEqual(viewOf(nairobi!, kigali!))
  expect(viewOf(london!)).toEqual(viewOf())
})

test('names and markers are hidden while they are out of view', () => {
  const { map, draw, find } = show({ layers: LAYERS.map(layer => ({ ...layer, labelDisplay: 'on' })) })
  draw([area('A', RED), { type: 'marker', shape: 'square', color: BLUE, location: 'C' }])
  const canvas = map._tmap.getPanZoomCanvas()
  const seen = () =>
    [...find(BLUE), ...document.querySelectorAll('text')]
      .filter(elem => getComputedStyle(elem).visibility === 'visible')
      .map(elem => elem.textContent || 'marker')
  canvas.zoomBy(4, 0, 100)
  canvas.panBy(1, 0)
  expect(seen()).toEqual(['Left'])
  canvas.panBy(-750, 0)
  expect(seen()).toEqual(['marker', 'Right'])
  canvas.zoomToFit()
  expect(seen()).toEqual(['marker', 'Left', 'Middle', 'Right'])
})

test('the whole map is as it was at first when it is fitted again, even if an area is selected', () => {
  const { map, draw } = show()
  draw([area('A', RED)], { dataSelection: 'single', selectedRowKeys: 'A' })
  const canvas = map._tmap.getPanZoomCanvas()
  const view = canvas.getViewport()
  canvas.zoomBy(4)
  canvas.zoomToFit()
  expect(canvas.getViewport()).toEqual(view)
})

test('a map that was drawn without a size is fitted when it gets one, and keeps its centre from then on', () => {
  const { map, draw, find } = show()
  draw([area('B', BLUE)], {}, 0, 0)
  map.render(null, 300, 200)
  const middle = () => {
    const { x, y, width, height } = find(BLUE)[0]!.getBoundingClientRect()
    return [x + width / 2, y + height / 2, width].map(Math.round)
  }
  expect(middle()).toEqual([150, 87, 87]) // a name is below the map
  map.render(null, 200, 300)
  expect(middle()).toEqual([100, 142, 53])
})

test.each([
  ['top', 'ltr', 'bottom', 180],
  ['bottom', 'ltr', 'top', 20],
  ['start', 'ltr', 'right', 180],
  ['end', 'ltr', 'left', 20],
  ['start', 'rtl', 'left', 20],
  ['end', 'rtl', 'right', 180],
] as const)(
  'with the legend at the %s (%s), the map fills the room beside it',
  (position, dir, farSide, edge) => {
    vi.spyOn(KroStyleUtils, 'isLocaleR2L').mockReturnValue(dir === 'rtl')
    const { map, find } = show({ layers: [{ layer: 'rooms', type: 'area' }], legend: { position } })
    map.render({ legend: { sections: [{ items: [{ text: 'Sales', color: RED }] }] } }, 200, 200)
    const texts = [...document.querySelectorAll('text')]
    const name = texts.find(({ textContent }) => textContent === 'Sales')!.getBoundingClientRect()
    const [hall, bath] = find(GROUND).map(path => path.getBoundingClientRect())
    const { left, top, bottom } = hall!
    const { right } = bath!
    expect({ left, top, right, bottom }[farSide]).toBeCloseTo(edge, 0)
    expect(name.bottom < top || name.top > bottom || name.right < left || name.left > right).toBe(true)
  },
)

test('new data end a transition that is still running', () => {
  const { draw, colors } = show()
  const layer = { animationOnDataChange: 'alphaFade', animationDuration: 5000 }
  draw([area('A', RED)], layer)
  draw([area('A', BLUE)], layer)
  draw([area('A', '#00ff00')], { animationDuration: 5000 })
  expect(colors()).toEqual(['#00ff00', GROUND, GROUND])
})

test('drilling up while the areas still fade restores the former ones', async () => {
  const { map, draw, colors, find } = show({ drillMode: 'single', animationOnDrill: 'alphaFade' })
  draw([area('A', RED), area('B', BLUE)], { dataSelection: 'single' })
  const whole = colors()
  await mouse.click(find(RED)[0]!)
  const _tmap = map._tmap
  for (let i = 0; i < 3; i++) {
    _tmap.drillDown()
    expect(colors()).not.toEqual(whole)
    await mouse.move({ x: 100 + i, y: 100 })
    _tmap.drillUp()
  }
  _tmap.stopAnimation()
  expect(colors().filter(color => color !== 'none')).toEqual(whole)
  expect(document.querySelectorAll('[opacity="0"]')).toHaveLength(0)
})

test('an opened area whose row was removed can be closed from within', async () => {
  const { map, draw, find, names } = show()
  vi.spyOn(map._tmap, 'getDrillMode').mockReturnValue('single')
  const twice = async (element: Element) => {
    for (const clickCount of [1, 2]) await mouse.click(element, { clickCount })
  }
  draw([area('A', RED), area('B', BLUE)], { dataSelection: 'single' }, 600, 400)
  await twice(find(RED)[0]!)
  await expect.poll(names).toEqual(['Bath', 'Hall', 'Middle', 'Right'])
  draw([area('B', BLUE)], { dataSelection: 'single' }, 600, 400)
  expect(names()).toEqual(['Bath', 'Hall', 'Middle', 'Right'])
  await twice(find(GROUND)[1]!)
  await expect.poll(names).toEqual(['Left', 'Middle', 'Right'])
})

test('a marker can be selected while it moves, and stays selected whatever changes', async () => {
  const { map, draw, heard, find } = show()
  const truck = (clientId: string, x: number, more: Partial<MapDataItem> = {}): MapDataItem => ({
    ...{ type: 'marker', clientId, x, y: 50, shape: 'square', scaleX: 4, scaleY: 4, _rowKey: 0, color: RED },
    ...more,
  })
  const drawTruck = (more: Partial<MapDataItem>, animationOnDataChange = 'none') =>
    draw([truck('other', 250, more), truck('truck', 100, more)], {
      dataSelection: 'single',
      animationOnDataChange,
    })
  const selected = () =>
    map._tmap
      .getNavigableObjects()
      .flatMap(obj => (obj.isSelected() ? [[obj.getClientId(), obj.getId()]] : []))
  drawTruck({})
  await finger.press(find(RED)[1]!)
  drawTruck({ x: 105 })
  await finger.lift()
  await vi.waitFor(() => expect(heard).toEqual([['data', ['0']]]))
  expect(selected()).toEqual([['truck', '0']])
  for (const more of [{ x: 120 }, { _rowKey: 1 }, { shape: 'circle' }, { scaleX: 2 }]) {
    drawTruck(more)
    expect(selected()).toEqual([['truck', `${more._rowKey ?? 0}`]])
  }
  drawTruck({ _rowKey: 2 }, 'alphaFade')
  expect(selected()).toEqual([['truck', '2']])
})

test.each([undefined, 'A'])(
  'a single area can be shown alone, selected or not, and then the whole map again',
  selectedRowKeys => {
    const { map, draw: drawWith, colors } = show()
    const data = [area('A', RED), area('B', BLUE)]
    const draw = (rows: MapDataItem[], layer: Partial<MapDataLayer> = {}) =>
      drawWith(rows, { dataSelection: 'single', selectedRowKeys, ...layer })
    const zoom = () => map._tmap.getPanZoomCanvas().getZoom()
    draw(data)
    const whole = zoom()
    draw(data, { isolatedRowKey: 'A' })
    expect(colors()).toEqual([RED])
    expect(zoom()).toBeGreaterThan(whole)
    draw(data)
    expect(colors()).toEqual([BLUE, GROUND, RED].sort())
    expect(zoom()).toBeCloseTo(whole)
  },
)

test('an area that is shown alone fills the map, even if the user has moved the map, and during a transition', () => {
  const { map, draw, find } = show()
  for (const animationOnDataChange of ['none', 'alphaFade']) {
    draw([area('A', RED), area('B', BLUE)])
    map._tmap.getPanZoomCanvas().panBy(40, 20)
    draw([area('A', RED), area('B', BLUE)], {
      isolatedRowKey: 'A',
      animationOnDataChange,
      animationDuration: 1000,
    })
    // The map has 300 by 200 pixels, and margins of 20.
    const ground = document.querySelector('svg')!.getBoundingClientRect()
    const { x, y, height } = find(RED).at(-1)!.getBoundingClientRect()
    expect([x - ground.x, y - ground.y, height].map(Math.round)).toEqual([70, 20, 160])
  }
})

test('the rows of selected areas can be dragged, and areas accept drops', async () => {
  const { map, draw, heard, find } = show()
  map.setTranslateX(40)
  draw([area('A', RED), area('B', BLUE)], { dataSelection: 'multiple' })
  const { _tmap } = map
  const middleOf = (shape: Element): [x: number, y: number] => {
    const { x, y, width, height } = shape.getBoundingClientRect()
    return [x + width / 2, y + height / 2]
  }
  const red = middleOf(find(RED)[0]!)
  expect(_tmap.isDragAvailable(...red, ['data'])).toBe(false)
  await mouse.move(find(RED)[0]!)
  expect(_tmap.isDragAvailable(...red, ['others'])).toBe(false)
  expect(_tmap.isDragAvailable(...red, ['data'])).toBe('data')
  expect([_tmap.getDragTransferable(...red), heard]).toEqual([['A'], [['data', ['A']]]])
  expect(_tmap.getDragOverFeedback(...red)).toHaveLength(1)

  const ground = middleOf(find(GROUND)[0]!)
  expect(_tmap.acceptDrag(...ground)).toBe('flats')
  expect([_tmap.getDropSite(...ground), find('rgb(109,167,255)').length]).toEqual([{ regionId: 'C' }, 1])
  _tmap.acceptDrag(0, 0)
  expect([_tmap.getDropSite(...ground), find('rgb(109,167,255)').length]).toEqual([undefined, 0])
  _tmap.dragDropEnd()
  expect(_tmap.isDragAvailable(...red, ['data'])).toBe(false)
})

test('while the data keep changing, users can move the map, select and read the tooltip', async () => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  const { map, draw, heard, find } = show()
  let count = 0
  const drawNext = () => {
    const data = [area('A', ++count % 2 ? RED : '#00ff00', { shortDesc: `Value ${count}` }), area('B', BLUE)]
    draw(data, { dataSelection: 'single', animationOnDataChange: 'alphaFade', animationDuration: 1000 })
  }
  const wait = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))
  drawNext()
  drawNext()
  const canvas = map._tmap.getPanZoomCanvas()
  await finger.tap(find(BLUE).at(-1)!)
  await vi.waitFor(() => expect(heard).toEqual([['data', ['B']]]))

  const [zoom, x] = [canvas.getZoom(), canvas.getPanX()]
  await finger.press({ x: 150, y: 150 })
  for (const step of [10, 20, 30]) {
    drawNext()
    await finger.move({ x: 150 + step, y: 150 })
  }
  await finger.lift()
  await vi.waitFor(() => expect(canvas.getPanX()).toBeCloseTo(x + 30))

  await finger.press({ x: 100, y: 100 }, { x: 200, y: 100 })
  drawNext()
  await finger.move({ x: 90, y: 100 }, { x: 210, y: 100 })
  await finger.move({ x: 50, y: 100 }, { x: 250, y: 100 })
  await finger.lift()
  await vi.waitFor(() => expect(canvas.isZooming()).toBe(false))
  expect(canvas.getZoom()).toBeGreaterThan(1.5 * zoom)

  const tip = () => document.querySelector<HTMLElement>('[id^=_kroTooltip]')
  const shown = () => (tip()?.style.visibility === 'visible' ? tip()!.textContent : undefined)
  canvas.zoomToFit()
  const place = find('#00ff00').concat(find(RED)).at(-1)!.getBoundingClientRect()
  const middle = { x: place.x + place.width / 2, y: place.y + place.height / 2 }
  for (const pointer of [finger, mouse]) {
    if (pointer === finger) await finger.press(middle)
    else await mouse.move(middle)
    await vi.waitFor(() => expect(shown()).toContain(`Value ${count}`))
    drawNext()
    await vi.waitFor(() => expect(shown()).toContain(`Value ${count}`))
    await wait(300)
    expect(shown()).toContain(`Value ${count}`)
    if (pointer === finger) await finger.lift()
  }
})

test('texts never overlap: the first marker keeps its label, and names are hidden', () => {
  const { map, draw } = show()
  const marker = (label: string, x: number): MapDataItem => ({
    ...{ type: 'marker', _rowKey: label, clientId: label, shape: 'square' },
    ...{ label, labelDisplay: 'on', x, y: 50 },
  })
  const seen = () =>
    Array.from(document.querySelectorAll('text'))
      .filter(elem => getComputedStyle(elem).visibility === 'visible')
      .map(elem => elem.textContent)
      .sort()
  draw([marker('2468', 50), marker('3702', 70)])
  expect(seen()).toEqual(['2468', 'Middle', 'Right'])
  expect(map._tmap.getNavigableObjects().map(obj => obj.getDatatip())).toEqual([undefined, '3702'])
  map._tmap.getPanZoomCanvas().zoomBy(4, 50, 85)
  expect(seen()).toEqual(['2468', '3702', 'Middle'])
  map._tmap.getPanZoomCanvas().zoomToFit()
  // A marker that covers the second digit would make it a different number.
  draw([marker('2468', 50), { ...marker('', 45), shape: 'circle' }])
  expect(seen()).toEqual(['Middle', 'Right'])
  draw([marker('3702', 60)])
  expect(seen()).toEqual(['3702', 'Middle', 'Right'])
  draw([])
  expect(seen()).toEqual(['Left', 'Middle', 'Right'])
})

test('two numbers on one line have a gap, so that they are not read as one', () => {
  const { map, draw } = show()
  const number = (x: number, y = 50, label = '2468'): MapDataItem => ({
    ...{ type: 'marker', _rowKey: x, clientId: String(x) },
    ...{ label, labelDisplay: 'on', x, y },
  })
  draw([number(50)])
  const { width, height } = document.querySelector('text')!.getBoundingClientRect()
  const isSecondHidden = (gap: number, lower = 0, label = '2468') => {
    const zoom = map._tmap.getPanZoomCanvas().getZoom()
    draw([number(50), number(50 + (width + gap) / zoom, 50 + lower / zoom, label)])
    return map._tmap.getNavigableObjects()[1]!.getDatatip() === label
  }
  expect([1, 8].map(gap => isSecondHidden(gap))).toEqual([true, false])
  expect([isSecondHidden(1, height * 0.8), isSecondHidden(1, 0, 'Ohio')]).toEqual([false, false])
})

test('the tooltip of an area has the number for which there is no room on the map', () => {
  const { map, draw } = show({ tooltipDisplay: 'auto' })
  const tips = (width: number) => {
    draw(
      [area('A', RED, { label: 'about 12.5 million', labelDisplay: 'on' }), area('C', BLUE)],
      {},
      width,
      width,
    )
    return map._tmap.getNavigableAreas().map(obj => obj.getDatatip())
  }
  expect([600, 150].map(tips)).toEqual([
    ['Left', 'Right'],
    ['Left: about 12.5 million', 'Right'],
  ])
})

test('a name may be cut by the edge of the map, but not a number', () => {
  const { map, draw } = show()
  const isSeen = (label: string) => {
    draw([area('A', RED, { label, labelDisplay: 'on' })])
    const text = [...document.querySelectorAll('text')].find(elem => elem.textContent === label)!
    return getComputedStyle(text).visibility === 'visible'
  }
  expect(['Sales', '2468'].map(isSeen)).toEqual([true, true])
  const { x, width } = document.querySelector('text')!.getBoundingClientRect()
  map._tmap.getPanZoomCanvas().panBy(-x - width / 2, 0)
  expect(['Sales', '2468'].map(isSeen)).toEqual([true, false])
})

test('names are readable on their areas, even after a change of colour, and beside them', () => {
  // Two islands, with their name on the sea between them, and a reef, whose name is beside it.
  const isles = 'M0 0h20v100h-20ZM80 0h20v100h-20Z'
  KroBaseMapManager.registerBaseMapLayer(
    'sea',
    'flats',
    { A: ['A', 'Isles'], B: ['B', 'Land'], C: ['C', 'Reef'] },
    { A: isles, B: square(100), C: 'M0 120h5v5h-5Z' },
    null,
    {
      A: [[20, 0, 60, 100]],
      B: [[100, 0, 100, 100]],
      C: [
        [0, 120, 5, 5],
        [
          [20, 110, 60, 20],
          [5, 122, 20, 122],
        ],
      ],
    },
    0,
  )
  const { draw } = show({ basemap: 'sea' })
  const colorOf = (name: string) => {
    const text = [...document.querySelectorAll('text')].find(elem => elem.textContent === name)!
    return getComputedStyle(text).fill
  }
  const [black, white] = ['rgb(0, 0, 0)', 'rgb(255, 255, 255)']
  for (const [color, ground, letters] of [
    ['#003366', 'rgb(0,51,102)', white],
    ['#ffcc00', 'rgb(255,204,0)', black],
    ['rgba(0,51,102,0.2)', 'rgb(204,214,224)', black],
  ] as const) {
    draw([area('A', color), area('B', color), area('C', color)])
    expect(['Isles', 'Reef', 'Land'].map(colorOf)).toEqual([black, black, letters])
    // The name may be wider than its area.
    const land = [...document.querySelectorAll('text')].find(elem => elem.textContent === 'Land')!
    expect(KroColorUtils.getRGB(land.getAttribute('stroke')!)).toBe(ground)
  }
})

test('labels of markers are readable on any area, since a contrasting line surrounds their letters', () => {
  const { draw } = show()
  const marker = (location: string, more: Partial<MapDataItem>): MapDataItem =>
    area(location, RED, { type: 'marker', label: location, labelDisplay: 'on', ...more })
  draw([marker('A', {}), marker('B', { labelStyle: 'color: #ffffff' })])
  const lines = Array.from(document.querySelectorAll('text'), text => [
    text.textContent,
    getComputedStyle(text).stroke,
  ])
  expect(Object.fromEntries(lines)).toMatchObject({ A: 'rgb(255, 255, 255)', B: 'rgb(0, 0, 0)' })
})

test('labels and tooltips format fractions for the language, and leave whole numbers as they are', () => {
  const { map, draw, names } = show()
  const item = (location: string, label: number) =>
    area(location, RED, { label, labelDisplay: 'on', shortDesc: label })
  draw([item('A', 0.1 + 0.2), item('B', 1204), item('C', 5864.154)])
  const tips = map._tmap.getNavigableAreas().map(obj => obj.getDatatip())
  for (const texts of [names(), tips]) expect(texts).toEqual(['0.3', '1204', '5,864.15'])
})

test.each([
  ['tap', finger, {}],
  // An item without a client id is known by the key of its row.
  ['click', mouse, { clientId: undefined }],
])('a %s counts when new data fade in during it, if the area is still among them', async (_, hand, more) => {
  const { draw, heard, find } = show()
  const layer = { dataSelection: 'single', animationOnDataChange: 'alphaFade' } as const
  const [a, b] = [area('A', RED, more), area('B', BLUE, more)]
  draw([a, b], layer)
  for (const [color, data] of [
    [RED, [b]],
    [BLUE, [a, b]],
  ] as const) {
    const { x, y, width, height } = find(color).at(-1)!.getBoundingClientRect()
    const place = { x: x + width / 2, y: y + height / 2 }
    await hand.press(place)
    draw([...data], layer)
    await hand.lift(place)
  }
  await expect.poll(() => heard).toEqual([['data', ['B']]])
  const borders = () => find(BLUE).map(path => path.getAttribute('stroke'))
  await expect.poll(borders).toEqual(['#000000'])
})

test('an area stays selected when its row moves to another position of a list', async () => {
  const { draw, heard, find } = show()
  const row = (location: string, color: string, at: number) => area(location, color, { _rowKey: at })
  const layer = { dataSelection: 'multiple' } as const
  draw([row('A', RED, 0), row('B', BLUE, 1)], layer)
  await mouse.click(find(BLUE)[0]!)
  draw([row('C', '#00ff00', 0), row('A', RED, 1), row('B', BLUE, 2)], layer)
  await mouse.click(find(RED)[0]!, { modifiers: 2 })
  expect(heard).toEqual([
    ['data', ['1']],
    ['data', ['2', '1']],
  ])
})
