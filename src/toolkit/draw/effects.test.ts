import { expect, test } from 'vitest'
import { KroBevel, KroGlow, KroShadow } from './effects.ts'

test('missing arguments get their defaults, but 0 is kept', () => {
  const looks = ({ _rgba, _distance, _blurX, _blurY, _angle, _strength, _bInner }: KroShadow) => [
    ...[_rgba, _distance, _blurX, _blurY, _angle, _strength, _bInner],
  ]
  expect(looks(new KroShadow())).toEqual(['rgba(48,48,48,0.35)', 4, 4, 4, 45, 1, false])
  expect(looks(new KroShadow('red', 0, 0, 0, 0, 0, 0, true))).toEqual(['red', 0, 0, 0, 0, 0, true])
  expect(new KroBevel()).toMatchObject({ _hilightRgba: 'rgba(255,255,255,1)', _shadowRgba: 'rgba(0,0,0,1)' })
  expect(new KroBevel()._type).toBeUndefined()
})

test('a copy keeps the filter id of its source and is unlocked', () => {
  const glow = new KroGlow('red', 1, 2, 3, 4, true, true)
  glow.setId('mine')
  glow.__lock()
  const copy = glow.clone()
  expect(copy.isLocked()).toBe(false)
  expect({ ...copy, _locked: true }).toEqual({ ...glow })
  const number = Number(glow._Id.slice(2))
  expect(new KroGlow()._Id).toBe(`dg${number + 2}`)
})
