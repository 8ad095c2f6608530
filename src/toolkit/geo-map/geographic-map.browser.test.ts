import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { serviceCalls } from '../../map-services/calls.ts'
import '../../map-services/google-maps.ts'
import '../../map-services/quorixeplacer.ts'
import '../../map-services/quorixmaps.ts'
import { type DataLayer, type DataPoint, KroGeographicMap, type MapOptions } from './index.ts'

const element = document.createElement('div')
element.style.cssText = 'width: 300px; height: 400px'

beforeEach(() => {
  document.body.append(element)
  element.replaceChildren()
  serviceCalls.length = 0
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** Returns a map and a function that draws points. The map server's geocoder is loaded, so its script can be empty. */
function showMap(provider: string, mapOptions: Partial<MapOptions> = {}) {
  const heard: any[] = []
  const map = KroGeographicMap.newInstance(event => heard.push(event), null, { mapOptions })
  map.setMapProvider(provider)
  map.setKartexUrl('data:text/javascript,//')
  const draw = (data: DataPoint[], more: Partial<DataLayer> = {}) =>
    map.render(element, { dataLayers: [{ idx: 0, data, ...more }] }, 300, 400)
  return { map, heard, draw }
}

const markers = () => [...element.querySelectorAll('img')]
const names = () => markers().map(({ title }) => title)
const find = (name: string) => markers().find(({ title }) => title === name)!
const pictureOf = (name: string) => find(name).src.split('/').at(-1)
const callsOf = (...wanted: string[]) => serviceCalls.filter(([name]) => wanted.includes(name))

const point = (name: string, x: unknown, y: unknown, more: DataPoint = {}): DataPoint => ({
  x,
  y,
  shortDesc: name,
  _rowKey: name,
  ...more,
})
const A = point('A', 8.54, 47.37)
const B = point('B', 0, '51.48')

describe.each([
  {
    provider: 'googlemaps',
    pictures: ['red-circle.png', 'ylw-circle.png', 'blu-circle.png'],
    fit: 'Map.fitBounds',
    geocode: 'Geocoder.geocode',
  },
  {
    provider: 'quorixmaps',
    pictures: ['ball_ena.png', 'ball_ovr.png', 'ball_sel.png'],
    fit: 'KXMapView.zoomToRectangle',
    geocode: 'QuorixEPlacer.geocode',
  },
])('$provider', ({ provider, pictures: [normal, hover, selected], fit, geocode }) => {
  test('in single mode a tap selects one marker, and a second tap deselects it', () => {
    const { heard, draw } = showMap(provider)
    draw([A, B], { dataSelection: 'single' })
    find('A').click()
    find('B').click()
    expect([pictureOf('A'), pictureOf('B')]).toEqual([normal, selected])
    find('B').click()
    expect(pictureOf('B')).toBe(hover)
    const selections = heard.map(event => event.getSelection().map(({ rowKey }: any) => rowKey))
    expect(selections).toEqual([['A'], ['B'], []])
    expect(heard[0].getParamValue('dataLayerIdx')).toBe(0)
  })

  test('a marker under the pointer looks different, selected or not', () => {
    const { draw } = showMap(provider)
    draw([{ ...A, sourceHoverSelected: 'own.png' }], { dataSelection: 'single' })
    const looks = ['mouseover', 'mouseout', 'click', 'mouseover', 'mouseout'].map(type => {
      find('A').dispatchEvent(new MouseEvent(type))
      return pictureOf('A')
    })
    expect(looks).toEqual([hover, normal, selected, 'own.png', selected])
  })

  test('new data keep the view and the selection, and only changes are passed on to the service', () => {
    const { map, draw } = showMap(provider)
    const points = Array.from({ length: 500 }, (_, at) => point(`P${at}`, at / 50, 50))
    draw(points, { dataSelection: 'multiple' })
    find('P3').click()
    const selectedMarker = find('P3')
    serviceCalls.length = 0
    const changed = { ...points[7], source: 'other.png' }
    draw(points.with(7, changed), { dataSelection: 'multiple' })
    expect(pictureOf('P7')).toBe('other.png')
    expect(serviceCalls.map(([name]) => name)).toEqual(
      provider === 'googlemaps' ? ['new Size', 'Marker.setIcon'] : ['marker.updateImageURL'],
    )
    draw([A, ...points.slice(0, 4)], { dataSelection: 'multiple' })
    expect(names()).toHaveLength(5)
    expect(find('P3')).toBe(selectedMarker)
    expect(map.selection[0]!.map(({ rowKey }) => rowKey)).toEqual(['P3'])
    expect(callsOf(fit)).toEqual([])
  })

  test('a selected marker that moves stays selected, and one whose row is removed does not', () => {
    const { heard, draw } = showMap(provider)
    draw([A, B], { dataSelection: 'multiple' })
    find('A').click()
    find('B').click()
    find('A').dispatchEvent(new MouseEvent('mouseover'))
    draw([{ ...A, x: 9, sourceHoverSelected: 'under the pointer.png' }], { dataSelection: 'multiple' })
    expect(pictureOf('A')).toBe(selected)
    find('A').click()
    expect(heard.at(-1).getSelection()).toEqual([])
  })

  test('0 is a valid coordinate, and points without a place are left out', () => {
    const { draw } = showMap(provider)
    draw([point('zero', 0, '0'), point('empty', '', 5), point('null', null, 5), point('text', '8,54', 5)])
    expect(names()).toEqual(['zero'])
  })

  test('a marker that cannot be selected triggers its action', () => {
    const { heard, draw } = showMap(provider)
    draw([{ ...A, action: 'open', clientId: 'm' }, B])
    find('A').click()
    find('B').click()
    expect(heard).toMatchObject([{ type: 'action', _clientId: 'm', _rowKey: 'A', _action: 'open' }])
  })

  test('each address is looked up once, and an unknown one adds no marker', async () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
    const { draw } = showMap(provider)
    const points = ['1 High Street, Bath', '2 Low Street, Nowhere', 'York'].map(address => ({
      address,
      shortDesc: address,
    }))
    draw(points)
    await expect.poll(names).toEqual([points[0]!.address, points[2]!.address])
    draw([...points, B])
    await expect.poll(names).toHaveLength(3)
    expect(callsOf(geocode)).toHaveLength(3)
    expect(warn.mock.calls).toEqual(provider === 'googlemaps' ? [] : [['No matching address found!']])
  })

  test('a late response for a removed row or map adds no marker', async () => {
    const { map, draw } = showMap(provider)
    draw([{ address: 'Bath' }, { address: 'York' }])
    draw([{ address: 'York' }])
    await expect.poll(markers).toHaveLength(1)
    draw([{ address: 'Leeds' }])
    map.destroy()
    // Responses arrive in the order of the requests.
    showMap(provider).draw([{ address: 'Derby', shortDesc: 'later' }])
    await expect.poll(names).toEqual(['later'])
  })

  test('the map moves to its first markers, even if touched before, unless initialZooming is "none"', () => {
    showMap(provider, { initialZooming: 'none' }).draw([A, B])
    expect(callsOf(fit)).toEqual([])
    const { draw } = showMap(provider)
    draw([])
    element.dispatchEvent(new PointerEvent('pointerdown'))
    draw([A, B])
    expect(callsOf(fit)).toHaveLength(1)
  })

  test('the map moves to each place that is found later, until the user touches it', async () => {
    const { draw } = showMap(provider)
    draw([A, B, { address: 'Bath' }])
    await expect.poll(() => callsOf(fit)).toHaveLength(2)
    element.replaceChildren()
    showMap(provider).draw([A, B, { address: 'Bath' }])
    // They have begun to move it before there was a marker.
    element.firstElementChild!.dispatchEvent(new PointerEvent('pointerup', { bubbles: true }))
    await expect.poll(markers).toHaveLength(3)
    expect(callsOf(fit)).toHaveLength(3)
  })

  test('the map shows its markers in its new width, too, unless the user has touched it', () => {
    const { map } = showMap(provider)
    const data = { dataLayers: [{ idx: 0, data: [A, B] }] }
    for (const width of [300, 600]) map.render(element, data, width, 400)
    expect(callsOf(fit)).toHaveLength(2)
    // A keyboard on the screen opens.
    map.render(element, data, 600, 200)
    expect(callsOf(fit)).toHaveLength(2)
    // Other markers have come meanwhile.
    map.render(element, { dataLayers: [{ idx: 0, data: [A, point('C', 2.35, 48.86)] }] }, 300, 400)
    expect(callsOf(fit)).toHaveLength(3)
    expect(callsOf(fit)[2]).not.toEqual(callsOf(fit)[0])
    element.firstElementChild!.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
    map.render(element, data, 600, 400)
    expect(callsOf(fit)).toHaveLength(3)
  })
})

test('Google Maps is passed texts, even if the model has numbers', () => {
  const descriptions = [1204, 0, 0.1 + 0.2, null]
  showMap('googlemaps').draw([
    { address: 8001 },
    ...descriptions.map(shortDesc => ({ x: 0, y: 0, shortDesc })),
  ])
  expect(callsOf('Geocoder.geocode')[0]![1]).toEqual({ address: '8001' })
  expect(names()).toEqual(['1204', '0', '0.3', ''])
})

/** Makes Google refuse some requests. Time passes only when the test says so. */
function refuse(isRefused: (address: string) => boolean): void {
  const { Geocoder } = (globalThis as any).google.maps
  const { geocode } = Geocoder.prototype
  vi.useFakeTimers()
  vi.spyOn(Geocoder.prototype, 'geocode').mockImplementation((request: any, answer: any) => {
    if (isRefused(request.address)) answer([], 'OVER_QUERY_LIMIT')
    else geocode(request, answer)
  })
}
/** Places that are known from one test would not be looked up in the next. */
const addressesIn = (street: string) =>
  ['Bath', 'York', 'Leeds', 'Derby'].map(town => ({ address: `${street}, ${town}`, shortDesc: town }))

test('all addresses get their markers, although Google answers some at once and the others one by one', async () => {
  let credit = 2
  refuse(() => {
    const isRefused = credit-- <= 0
    if (isRefused) credit = 1
    return isRefused
  })
  showMap('googlemaps').draw(addressesIn('Long Lane'))
  await vi.advanceTimersByTimeAsync(5000)
  expect(names()).toHaveLength(4)

  // The user returns to the page.
  element.replaceChildren()
  showMap('googlemaps').draw(addressesIn('Long Lane'))
  await vi.advanceTimersByTimeAsync(0)
  expect(names()).toHaveLength(4)
})

test('neither refused nor removed addresses hold up the others', async () => {
  const asked = new Set<string>()
  refuse(address => {
    const isRefused = address.endsWith('Bath') || !asked.has(address)
    asked.add(address)
    return isRefused
  })
  const { draw } = showMap('googlemaps')
  const towns = addressesIn('Short Lane')
  draw([...Array.from({ length: 100 }, (_, at) => ({ address: `${at} High Street, Hull` })), ...towns])
  draw(towns)
  await vi.advanceTimersByTimeAsync(6000)
  expect(names()).toEqual(['York', 'Leeds', 'Derby'])
})

test('addresses are found soon after the service has refused everything for long', async () => {
  let isRefused = true
  refuse(() => isRefused)
  showMap('googlemaps').draw(addressesIn('Mill Lane').slice(0, 1))
  await vi.advanceTimersByTimeAsync(3_600_000)
  isRefused = false
  await vi.advanceTimersByTimeAsync(31_000)
  expect(names()).toEqual(['Bath'])
})

test('an address is looked up again if the service does not respond', async () => {
  const { Geocoder } = (globalThis as any).google.maps
  vi.useFakeTimers()
  vi.spyOn(Geocoder.prototype, 'geocode').mockImplementationOnce(() => {})
  showMap('googlemaps').draw(addressesIn('Church Lane'))
  await vi.advanceTimersByTimeAsync(1000)
  expect(names()).toHaveLength(3)
  await vi.advanceTimersByTimeAsync(11_000)
  expect(names()).toHaveLength(4)
})

test('an invalid number is replaced by the default', () => {
  showMap('googlemaps', { centerX: 'east', centerY: '0', zoomLevel: 'near' }).draw([])
  expect(callsOf('new Map')[0]![2]).toMatchObject({ center: { place: { x: -98.57, y: 0 } }, zoom: 14 })
})

test('Google Maps keeps its zoom for a single place', () => {
  showMap('googlemaps').draw([A])
  expect(callsOf('Map.setCenter', 'Map.fitBounds')).toHaveLength(1)
  expect(callsOf('Map.setCenter')).toHaveLength(1)
})
