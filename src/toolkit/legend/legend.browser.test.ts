import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  KroAgent,
  KroCategoryRolloverEvent,
  KroContainer,
  KroEventManager,
  type KroMarker,
  KroSelectionHandler,
  KroStyleUtils,
  type KroText,
} from '#toolkit'
import { finger, mouse } from '../../page/gestures/test-support.ts'
import { clearPage, testDrawing } from '../svg/test-drawing.ts'
import { KroLegend, type LegendData, type LegendUserOptions } from './index.ts'

// Touches and mouse events are real, but the toolkit's time is not. A tap could become a hold on a busy machine.
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] })
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  clearPage()
})

/** Draws a legend in the top left corner of the page. `heard` collects the events that its owner receives. */
function drawLegend(data: LegendData, options: LegendUserOptions, width = 200, height = 100) {
  const drawing = testDrawing()
  const heard: unknown[][] = []
  const legend = KroLegend.newInstance(
    drawing.context,
    event => heard.push([event.getType(), event.getCategory()]),
    {},
    options,
  )
  drawing.stage.addChild(legend)
  legend.render(data, width, height)
  const shapesOf = (id: string | number) =>
    legend
      .__getObjects()
      .find(obj => obj.getCategories()[0] === id)!
      .getDisplayables()
  return { ...drawing, legend, heard, shapesOf }
}

const itemsOf = (...ids: (string | number)[]) =>
  ids.map(id => ({ id, text: `Item ${id}`, color: 'steelblue' }))
const numbers = (count: number) => Array.from({ length: count }, (_, i) => `${i + 1}`)
/** The position of the first item in a legend with default options. */
const FIRST = { x: 8, y: 9 }

function useTouch(): void {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
}

test.each(['S1', 0])(
  "a click hides the category %j, the next one shows it, and the caller's data stay unchanged",
  async id => {
    const data = { sections: [{ items: itemsOf(id, 'S2') }] }
    const { heard, shapesOf } = drawLegend(data, { hideAndShowBehavior: 'withRescale' })
    const marker = shapesOf(id)[0] as KroMarker
    await mouse.click(FIRST)
    expect([heard, marker.isHollow()]).toEqual([[['hideCategory', id]], true])
    await mouse.click(FIRST)
    expect([heard.at(-1), marker.isHollow()]).toEqual([['showCategory', id], false])
    expect(data.sections[0]!.items[0]).not.toHaveProperty('visibility')
  },
)

test('a click fires no event if hiding is off or the item has no id', async () => {
  const { heard, legend } = drawLegend({ sections: [{ items: itemsOf('S1') }] }, {})
  await mouse.click(FIRST)
  legend.setOptions({ hideAndShowBehavior: 'withRescale' })
  legend.render({ sections: [{ items: itemsOf('') }] }, 200, 100)
  await mouse.click(FIRST)
  expect(heard).toEqual([])
})

/** Adds a component around the legend, with one selected object. */
function selectAround({ stage, context }: ReturnType<typeof drawLegend>): KroSelectionHandler {
  const around = new KroEventManager(context)
  const selected = { getId: () => 'A', isSelectable: () => true, isSelected: () => true, setSelected() {} }
  const selection = new KroSelectionHandler('s')
  selection._selection = [selected]
  around.setSelectionHandler(selection)
  around.addListeners(stage)
  return selection
}

async function tap(place: { x: number; y: number }): Promise<void> {
  await finger.tap(place)
  vi.advanceTimersByTime(1)
}

test('a tap that hides a category does nothing else in the surrounding component and page', async () => {
  useTouch()
  const drawn = drawLegend({ sections: [{ items: itemsOf('S1') }] }, { hideAndShowBehavior: 'withRescale' })
  const selection = selectAround(drawn)
  const ends: boolean[] = []
  drawn.host.addEventListener('touchend', event => ends.push(event.defaultPrevented))
  await tap(FIRST)
  expect([drawn.heard, selection.getSelectedCount()]).toEqual([[['hideCategory', 'S1']], 1])
  await tap({ x: 100, y: FIRST.y })
  expect(ends).toEqual([true, false])
})

test('hovering over an item dims the others', async () => {
  const { heard, shapesOf } = drawLegend(
    { sections: [{ items: itemsOf('A', 'B') }] },
    { rolloverBehavior: 'dim' },
  )
  const alphas = () => shapesOf('B').map(shape => shape.getAlpha())
  await mouse.move(FIRST)
  expect([heard, alphas()]).toEqual([[['categoryRollOver', 'A']], [0.35, 0.35]])
  await mouse.move({ x: 8, y: 90 })
  expect([heard.at(-1), alphas()]).toEqual([
    ['categoryRollOut', 'A'],
    [1, 1],
  ])
})

const twenty = { sections: [{ items: itemsOf(...numbers(20)) }] }
const scrolling = { orientation: 'vertical', scrolling: 'asNeeded' } as const

/** Returns the items that are visible between the buttons of a legend 100 pixels high. */
function shownIn({ root }: ReturnType<typeof drawLegend>): string[] {
  return [...root.querySelectorAll('text')]
    .filter(text => {
      const { top, bottom } = text.getBoundingClientRect()
      return top >= 17 && bottom <= 83
    })
    .map(text => text.textContent!)
}

test('the buttons of a long legend scroll to the last item, and stop wherever the mouse is released', async () => {
  const drawn = drawLegend(twenty, scrolling)
  const [section] = drawn.legend._scrollableSections
  const down = { x: 30, y: 90 }
  expect(shownIn(drawn)[0]).toBe('Item 1')
  for (let i = 0; i < 20; i++) await mouse.click(down)
  expect([shownIn(drawn).at(-1), section!.isBottomScrollerDisabled()]).toEqual(['Item 20', true])
  await mouse.press({ x: 30, y: 12 })
  vi.advanceTimersByTime(1000)
  expect(section!.isBottomScrollerDisabled()).toBe(false)
  await mouse.lift({ x: 250, y: 190 })
  expect(section!._top.timer.isRunning()).toBe(false)
})

test('dragging scrolls the items up to the last one', async () => {
  useTouch()
  const drawn = drawLegend(twenty, scrolling)
  // A component that is drawn after the legend handles touches too.
  new KroEventManager(drawn.context).addListeners(new KroContainer(drawn.context))
  for (let i = 0; i < 8; i++) {
    await finger.press({ x: 30, y: 75 })
    await finger.move({ x: 30, y: 50 })
    await finger.move({ x: 30, y: 20 })
    await finger.lift()
  }
  expect(shownIn(drawn).at(-1)).toBe('Item 20')
  const [section] = drawn.legend._scrollableSections
  await finger.press({ x: 30, y: 12 })
  vi.advanceTimersByTime(1000)
  expect(section!.isBottomScrollerDisabled()).toBe(false)
  await finger.lift()
  expect(section!._top.timer.isRunning()).toBe(false)
})

test.each([
  ['tap', useTouch, tap],
  ['click', () => {}, mouse.click],
])('a %s on a button keeps the selection of the surrounding component', async (_name, prepare, press) => {
  prepare()
  const drawn = drawLegend(twenty, scrolling)
  const selection = selectAround(drawn)
  await press({ x: 30, y: 90 })
  expect(selection.getSelectedCount()).toBe(1)
})

test('hovering over a series in the chart scrolls its legend item into view', () => {
  const drawn = drawLegend(twenty, { ...scrolling, rolloverBehavior: 'dim' })
  drawn.legend.processEvent(new KroCategoryRolloverEvent('categoryRollOver', '15'), undefined)
  expect(shownIn(drawn)).toContain('Item 15')
  expect(drawn.heard).toEqual([])
})

test('sections side by side start at the side where reading starts', () => {
  const data = { sections: [{ items: itemsOf('S1', 'S2') }, { items: itemsOf('Line') }] }
  const placesOf = (isR2L: boolean) => {
    vi.spyOn(KroStyleUtils, 'isLocaleR2L').mockReturnValue(isR2L)
    const { shapesOf } = drawLegend(data, { orientation: 'horizontal' }, 300)
    return ['S1', 'S2', 'Line'].map(id => (shapesOf(id)[0] as KroMarker).getX())
  }
  const fromLeft = placesOf(false)
  expect(fromLeft).toEqual(fromLeft.toSorted((a, b) => a - b))
  const fromRight = placesOf(true)
  expect(fromRight).toEqual(fromRight.toSorted((a, b) => b - a))
})

test('names are shown literally, and the tooltip of a cut name shows all of it', () => {
  const text = `<b>x</b> ${'long '.repeat(30)}`
  // A series may be named by a number, such as a year.
  const items = [
    { id: 'A', text },
    { id: 'B', text: 2026 as unknown as string },
  ]
  const { legend, shapesOf } = drawLegend({ sections: [{ items }] }, {})
  const nameOf = (id: string) => (shapesOf(id)[1] as KroText).getTextString()
  expect(nameOf('A')).toMatch(/^<b>x<\/b> long.*\.\.\.$/)
  expect(nameOf('B')).toBe('2026')
  expect(legend.__getObjects()[0]!.getTooltip()).toBe(text)
})

test('rendering again leaves no elements behind, nor the tooltip of the hovered item', async () => {
  const text = 'long '.repeat(30)
  const { legend, root, defs } = drawLegend({ sections: [{ items: [{ id: 'A', text }] }] }, scrolling)
  await mouse.move(FIRST)
  const tip = document.querySelector<HTMLElement>('[id^=_kroTooltip]')!
  await expect.poll(() => tip.style.visibility).toBe('visible')
  legend.render(twenty, 200, 100)
  expect(tip.style.visibility).toBe('hidden')
  const count = () => [root.querySelectorAll('*').length, defs.childElementCount]
  const first = count()
  for (let i = 0; i < 20; i++) legend.render(twenty, 200, 100)
  expect(count()).toEqual(first)
  expect(legend.__getObjects()).toHaveLength(20)
  legend.destroy()
  legend.getParent()!.removeChild(legend)
  expect(defs.childElementCount).toBe(0)
})
