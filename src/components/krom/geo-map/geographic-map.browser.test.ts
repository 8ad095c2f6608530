import $ from 'jquery'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { serviceCalls } from '../../../map-services/calls.ts'
import '../../../map-services/google-maps.ts'
import { finger } from '../../../page/gestures/test-support.ts'
import { showSales } from '../test-support.ts'

beforeEach(() => void (serviceCalls.length = 0))
afterEach(() => vi.restoreAllMocks())

const sale = (id: string, total: number) => ({ id, region: id, quarter: 'Q1', total })

const map = (content: string, attributes = '') =>
  `<krom:geographicMap id="map" inlineStyle="height: 400px" ${attributes}>${content}</krom:geographicMap>`

const markers = () => [...document.querySelectorAll<HTMLImageElement>('#map img')]
const names = () => markers().map(({ title }) => title)
const find = (name: string) => markers().find(({ title }) => title === name)!
const callsOf = (name: string) => serviceCalls.filter(([called]) => called === name)

test('a new row is added to the map, which keeps its position and the selection', async () => {
  const heard: unknown[] = []
  const { container, shop } = await showSales(
    map(
      `<krom:pointDataLayer var="row" value="#{shop.sales.collectionModel}" dataSelection="single"
          selectionListener="#{shop.hear}">
        <krom:pointLocation pointX="#{row.total}" pointY="50">
          <krom:marker shortDesc="#{row.region}"/>
        </krom:pointLocation>
      </krom:pointDataLayer>`,
      'actionListener="#{shop.tap}"',
    ),
    [sale('A', 0), sale('B', 1)],
    { hear: (event: any) => heard.push(event.selectedRowKeys), tap: vi.fn() },
  )
  await vi.waitFor(() => expect(names()).toEqual(['A', 'B']))
  const onSwipe = vi.fn()
  $('#map').parent().swipe(onSwipe)
  const before = find('B').getBoundingClientRect().x
  await finger.press({ x: 100, y: 300 })
  await finger.move({ x: 120, y: 300 })
  await finger.move({ x: 150, y: 300 })
  await finger.lift()
  await vi.waitFor(() => expect(find('B').getBoundingClientRect().x).toBeCloseTo(before + 50, 0))
  find('A').click()
  find('B').click()
  await vi.waitFor(() => expect(heard).toEqual([['A'], ['B']]))

  const marker = find('B')
  container.change(() => shop.sales.rows.unshift(sale('C', 0.5)))
  await vi.waitFor(() => expect(names()).toHaveLength(3))
  expect(find('B')).toBe(marker)
  expect(marker.getBoundingClientRect().x).toBeCloseTo(before + 50, 0)
  marker.click()
  await vi.waitFor(() => expect(heard).toEqual([['A'], ['B'], []]))
  // The three clicks also count as taps on the map, the drag does not.
  await vi.waitFor(() => expect(shop.tap).toHaveBeenCalledTimes(3))
  expect(onSwipe).not.toHaveBeenCalled()
})

test('a map that was hidden while addresses were looked up moves to them when it is shown again', async () => {
  const layer = `
    <krom:pointDataLayer var="row" value="#{shop.places}">
      <krom:pointLocation address="#{row.town}"><krom:marker shortDesc="#{row.town}"/></krom:pointLocation>
    </krom:pointDataLayer>`
  const { geocode } = (globalThis as any).google.maps.Geocoder.prototype
  let answer = () => {}
  vi.spyOn((globalThis as any).google.maps.Geocoder.prototype, 'geocode').mockImplementation(function (
    this: any,
    ...given
  ) {
    answer = () => geocode.apply(this, given)
  })
  await showSales(map(layer), [], { places: [{ town: '9 Mill Lane, Bath' }] })
  const { style } = document.querySelector<HTMLElement>('#map')!.parentElement!
  await vi.waitFor(() => expect(callsOf('new Map')).toHaveLength(1))
  style.display = 'none'
  answer()
  await vi.waitFor(() => expect(names()).toHaveLength(1))
  const count = callsOf('Map.setCenter').length
  style.display = ''
  await vi.waitFor(() => expect(callsOf('Map.setCenter')).toHaveLength(count + 1))
})

test('each place of a row has its own marker, with its own action', async () => {
  const opened: unknown[] = []
  await showSales(
    map(
      `<krom:pointDataLayer var="row" value="#{shop.tours}">
        <krom:pointLocation pointX="#{row.x}" pointY="50">
          <krom:marker shortDesc="from"><zov:actionListener binding="#{shop.open}"/></krom:marker>
        </krom:pointLocation>
        <krom:pointLocation address="#{row.town}">
          <krom:marker shortDesc="to" source="flag.png"/>
        </krom:pointLocation>
      </krom:pointDataLayer>`,
    ),
    [],
    { tours: [{ x: 0, town: 'Bath' }], open: () => opened.push('open') },
  )
  await vi.waitFor(() => expect(names()).toEqual(['from', 'to']))
  expect(find('to').src).toContain('flag.png')
  find('to').click()
  find('from').click()
  await vi.waitFor(() => expect(opened).toEqual(['open']))
})

test('the map is centred on the coordinates that the page names, even 0, or else on its default', async () => {
  const { container, shop } = await showSales(
    map('', 'centerX="#{shop.x}" centerY="0" zoomLevel="3" initialZooming="none"'),
    [],
    { x: 0 },
  )
  const centers = () => callsOf('new Map').map(([, , options]: any) => options.center.place)
  await vi.waitFor(() => expect(centers()).toEqual([{ x: 0, y: 0 }]))
  container.change(() => (shop.x = ''))
  await vi.waitFor(() => expect(centers()[1]).toEqual({ x: -98.57, y: 0 }))
  expect(document.querySelector('#map')!.childElementCount).toBe(1)
})
