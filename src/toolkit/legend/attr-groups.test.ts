import { afterEach, expect, test, vi } from 'vitest'
import { KroContainer, KroCSSStyle, KroEventManager, KroStyleUtils, type KroText } from '#toolkit'
import { testContext } from '../display/test-back-end.ts'
import { KroLegend, KroLegendAttrGroupsRenderer } from './index.ts'

afterEach(() => vi.restoreAllMocks())

// Every character is 10 wide and 12 high.

function render(attrGroups: unknown, width: number) {
  const { context } = testContext()
  const container = new KroContainer(context)
  const manager = new KroEventManager(context)
  const styles = { labelStyle: new KroCSSStyle('font-size: 10px') }
  const render = KroLegendAttrGroupsRenderer.renderAttrGroups
  const legend = render(
    context,
    manager,
    container,
    width,
    100,
    attrGroups as any,
    styles,
  ) as KroContainer | null
  return { legend, container, manager }
}

const ramp = { getMinLabel: () => '10', getMaxLabel: () => '100', getRamp: () => ['white', 'black'] }

test.each([
  [false, 200, [25, 0, 90], ['white', 'black'], ['10', '100']],
  [true, 200, [35, 0, 100], ['black', 'white'], ['100', '10']],
  [false, 119, [0], ['white', 'black'], []],
])('a ramp, right to left: %s, in %s pixels', (isR2L, width, places, colors, labels) => {
  vi.spyOn(KroStyleUtils, 'isLocaleR2L').mockReturnValue(isR2L)
  const { legend, manager } = render(ramp, width)
  const [rect, ...texts] = legend!._getChildren()! as [any, ...KroText[]]
  expect(legend!._getChildren()!.map(child => child.getTranslateX())).toEqual(places)
  expect(texts.map(text => text.getTextString())).toEqual(labels)
  expect(rect.getFill().getColors()).toEqual(colors)
  expect(manager.GetLogicalObject(rect)!.getTooltip!()).toBe('10 - 100')
})

test('groups have a legend without gaps, on a background of its size', () => {
  const groups = [{ groupLabel: 'North', params: { color: 'red' } }]
  const { legend, container } = render({ getMappingsArray: () => groups }, 200)
  expect(legend).toBeInstanceOf(KroLegend)
  expect(container.getChildAt(0)).toBe(legend)
  expect(legend!.getChildAt(0)!.getDimensions()).toMatchObject({ x: 0, y: 0, w: 65, h: 12 })
})

test.each([null, undefined, {}])('%j has no legend', attrGroups => {
  const { legend, container } = render(attrGroups, 200)
  expect([legend, container.getNumChildren()]).toEqual([null, 0])
})
