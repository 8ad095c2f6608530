import { beforeEach, expect, test, vi } from 'vitest'

let KroStyleUtils: typeof import('./style-utils.ts').KroStyleUtils

beforeEach(async () => {
  vi.resetModules()
  ;({ KroStyleUtils } = await import('./style-utils.ts'))
})

test('a tag has a style for each of its selectors', () => {
  const [button, icon, disabled] = KroStyleUtils.getDefaultCSSStyle('cb')
  expect(button).toBe(KroStyleUtils.getStyleClass('tv_commandButton'))
  expect(button!.getPaddingBottom()).toBe(0)
  expect([button!.getPaddingTop(), button!.getPaddingRight(), button!.getPaddingLeft()]).toEqual([1, 9, 9])
  expect([icon!.getBorderWidth(), String(disabled)]).toEqual(['0px', ''])
  expect(KroStyleUtils.getDefaultCSSStyle('')).toEqual([])
  expect(KroStyleUtils.getDefaultCSSStyle('constructor')).toEqual([])
})

test("a host's skin replaces the built-in one, unless that is already in use", () => {
  const styles = [
    { name: 'a', value: 'color:red' },
    { name: '', value: 'color:blue' },
  ]
  KroStyleUtils.setTagSkinKeyMap([{ name: 'x', value: 'a, a' }], styles)
  expect(KroStyleUtils.getDefaultCSSStyle('x').map(String)).toEqual(['color:#FF0000; ', ''])
  KroStyleUtils.setTagSkinKeyMap([{ name: 'y', value: 'a' }], styles)
  expect(KroStyleUtils.getDefaultCSSStyle('y')).toEqual([])
})

test('the default text style is new each time, the stretched one is shared', () => {
  const style = KroStyleUtils.getDefaultTextStyle()
  expect(String(style)).toBe('color:black; font-family:Tahoma,Verdana,Helvetica,sans-serif; font-size:11px; ')
  expect(KroStyleUtils.getDefaultTextStyle()).not.toBe(style)
  expect(KroStyleUtils.getTVStretchWidthStyle()).toBe(KroStyleUtils.getTVStretchWidthStyle())
})

test('declarations follow the reading direction', async () => {
  const { KroAgent } = await import('../browser/agent.ts')
  const isRightToLeft = vi.spyOn(KroAgent.getAgent(), 'isRightToLeft')
  const declarations = () => [
    KroStyleUtils._getTextAlignAttr(true),
    KroStyleUtils._getTextAlignAttr(false),
    KroStyleUtils.getBackgroundPositionAttr(),
  ]
  isRightToLeft.mockReturnValue(false)
  expect(declarations()).toEqual(['text-align:right', 'text-align:left', 'background-position:left bottom'])
  isRightToLeft.mockReturnValue(true)
  expect(declarations()).toEqual(['text-align:left', 'text-align:right', 'background-position:right bottom'])
})
