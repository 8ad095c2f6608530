import { afterEach, expect, test, vi } from 'vitest'
import { getAttributeFromGroup } from './attribute-groups.ts'

afterEach(() => vi.unstubAllGlobals())

test('a group uses the colours that a page defines for all its charts', () => {
  const group = { type: 'color', items: new Map() }
  expect(getAttributeFromGroup('color', group, 1)).toBe('#CC3300')
  vi.stubGlobal('CustomChartStyle', { styleDefaults: { colors: ['red', 'green'] } })
  expect(getAttributeFromGroup('color', group, 1)).toBe('green')
  expect(getAttributeFromGroup('shape', group, 1)).toBeUndefined()
})
