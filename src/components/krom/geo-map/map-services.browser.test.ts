import { expect, test, vi } from 'vitest'
import { findMapService } from './map-services.ts'

test('a map server without an address is not looked for', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const map = { begin: vi.fn(), fail: vi.fn() }
  const settings = { mapProvider: 'quorixmaps' }
  findMapService(settings).connect(map, settings)
  expect(map.fail).toHaveBeenCalledOnce()
  expect(error).toHaveBeenCalledWith('Failed to load Map API!')
  expect(document.querySelector('script[src*=quorixmaps]')).toBe(null)
})
