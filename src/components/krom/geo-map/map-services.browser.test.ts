import { afterEach, expect, test, vi } from 'vitest'
import { findMapService } from './map-services.ts'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('a map server without an address is not requested', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const map = { begin: vi.fn(), fail: vi.fn() }
  const settings = { mapProvider: 'quorixmaps' }
  findMapService(settings).connect(map, settings)
  expect(map.fail).toHaveBeenCalledOnce()
  expect(error).toHaveBeenCalledWith('Failed to load Map API!')
  expect(document.querySelector('script[src*=quorixmaps]')).toBe(null)
})

test('if the service refuses one map, the others are still drawn', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const settings = { mapProvider: 'quorixmaps' }
  const refusal = new Error('no such place')
  const refused = {
    begin() {
      throw refusal
    },
    fail: vi.fn(),
  }
  const other = { begin: vi.fn(), fail: vi.fn() }
  const service = findMapService(settings)
  for (const map of [refused, other]) service.connect(map, settings)
  vi.stubGlobal('KXSpxGeometry', {})
  service.connect(other, settings)
  expect(other.begin).toHaveBeenCalledOnce()
  expect(error).toHaveBeenLastCalledWith(refusal)
})

test('attempts to load an unavailable service leave only one script element behind', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const settings = { mapProvider: 'quorixmaps', kartexUrl: '/offline' }
  for (let attempt = 0; attempt < 3; attempt++) {
    await new Promise<void>(fail => findMapService(settings).connect({ begin() {}, fail }, settings))
  }
  expect(document.querySelectorAll('script[src^="/offline"]')).toHaveLength(1)
})

test('a slow service counts as unavailable until it responds, and is not loaded twice', () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const request = vi.spyOn(document.head, 'append').mockImplementation(() => {})
  const map = { begin: vi.fn(), fail: vi.fn() }
  const settings = { mapProvider: 'quorixmaps', kartexUrl: 'https://maps.example.com' }
  findMapService(settings).connect(map, settings)
  vi.advanceTimersByTime(10_000)
  expect(map.fail).toHaveBeenCalledOnce()
  // New data arrive.
  findMapService(settings).connect(map, settings)
  expect(request).toHaveBeenCalledOnce()
  vi.stubGlobal('KXSpxGeometry', {})
  const [script] = request.mock.calls[0] as [HTMLScriptElement]
  script.dispatchEvent(new Event('load'))
  expect(map.begin).toHaveBeenCalledOnce()
})
