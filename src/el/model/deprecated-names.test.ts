import { expect, test, vi } from 'vitest'
import { namespace, publish } from '#base'
import '../publish.ts'

test('a deprecated name calls the function that has the current name at that time', () => {
  const tavo = namespace('tavo') as any
  tavo.el.addVariable('answer', 42)
  expect(tavo.el.getLocalValue('#{answer}')).toBe(42)
  const setContext = vi.fn(() => 'set')
  publish('tavo.qv.api', { setContext })
  expect(tavo.setContext('page', 1, 2)).toBe('set')
  expect(setContext).toHaveBeenCalledWith('page', 1, 2)
})
