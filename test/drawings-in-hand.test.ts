import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Collection as CollectionClass } from '../src/container/index.ts'
import { openFeature, read, view, write } from './feature.ts'
import { createFinger, middleOf, type Place } from './finger.ts'
import { test } from './harness.ts'
import { createRandom } from './random.ts'

declare const Collection: typeof CollectionClass
declare const container: any

const visual = (content: string) => view(content, 'xmlns:krom="urn:quorix:tavoqv:krom"')

/** Returns the centres of a drawing's markers, in the order in which they were drawn. */
const markersOf = (page: Page, drawing: string): Promise<Place[]> =>
  page.evaluate(selector => {
    const shapes = [...document.querySelectorAll<any>(`${selector} path`)]
    const markers = shapes.filter(({ _kroOwner: owner }) => {
      const obj = owner.getObj()
      return obj instanceof (globalThis as any).KroMarker && obj._logicalObjects
    })
    return markers.map(marker => {
      const { x, y, width, height } = marker.getBoundingClientRect()
      return { x: x + width / 2, y: y + height / 2 }
    })
  }, drawing)

test('touching a line chart or a map beside one of its points or markers selects the nearest', async ({
  phone,
}) => {
  await openFeature(phone, {
    files: {
      'pages/drawings.xml': visual(`
        <krom:lineChart var="row" value="#{shop.months.collectionModel}" dataSelection="single"
          selectionListener="#{shop.hear}" inlineStyle="height: 300px">
          <zov:facet name="dataStamp">
            <krom:chartDataItem series="Sold" group="#{row.id}" value="#{row.sold}"/>
          </zov:facet>
        </krom:lineChart>
        <krom:thematicMap basemap="usa" inlineStyle="height: 300px">
          <krom:areaLayer layer="states">
            <krom:pointDataLayer var="row" value="#{shop.shops.collectionModel}" dataSelection="single"
              selectionListener="#{shop.hear}">
              <krom:pointLocation pointX="#{row.longitude}" pointY="#{row.latitude}">
                <krom:marker fillColor="#ff0000"/>
              </krom:pointLocation>
            </krom:pointDataLayer>
          </krom:areaLayer>
        </krom:thematicMap>`),
    },
    application: () => {
      const months = Array.from({ length: 12 }, (_, i) => ({ id: `M${i}`, sold: 10 + ((i * 7) % 12) }))
      const shops = [-120, -110, -100, -90, -80].map((longitude, i) => ({
        id: `S${i}`,
        longitude,
        latitude: 34 + 2 * i,
      }))
      const shop = {
        months: new Collection(months, { key: 'id' }),
        shops: new Collection(shops, { key: 'id' }),
        heard: [] as unknown[],
        hear: ({ selectedRowKeys }: { selectedRowKeys: unknown }) => shop.heard.push(selectedRowKeys),
      }
      return { beans: { shop } }
    },
  })
  const finger = await createFinger(phone)
  const expected: unknown[] = []
  for (const [drawing, count, letter] of [
    ['.krom-lineChart', 12, 'M'],
    ['.krom-thematicMap', 5, 'S'],
  ] as const) {
    await expect.poll(async () => (await markersOf(phone, drawing)).length).toBe(count)
    await phone.waitForTimeout(500)
    for (const [i, { x, y }] of (await markersOf(phone, drawing)).entries()) {
      const angle = (i * 2 * Math.PI) / 5
      await finger.press({ x: x + 8 * Math.cos(angle), y: y + 8 * Math.sin(angle) })
      await finger.lift()
      expected.push([`${letter}${i}`])
      await expect.poll(() => read(phone, '#{shop.heard}')).toEqual(expected)
    }
  }
})

test('a finger or a mouse that rests on a bar shows its new values', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/sales.xml': visual(`
        <krom:barChart var="row" value="#{shop.rows.collectionModel}" animationOnDataChange="auto"
          animationDuration="400" dataSelection="single" inlineStyle="height: 300px">
          <zov:facet name="dataStamp">
            <krom:chartDataItem series="Sold" group="#{row.id}" value="#{row.sold}"/>
          </zov:facet>
        </krom:barChart>`),
    },
    application: () => {
      const rows = ['Tea', 'Jam'].map(id => ({ id, sold: 5000 }))
      return { beans: { shop: { rows: new Collection(rows, { key: 'id' }) } } }
    },
  })
  const bar = phone.locator('.krom-barChart polygon').first()
  await bar.waitFor()
  await phone.waitForTimeout(500)
  const box = (await bar.boundingBox())!
  const place = { x: box.x + box.width / 2, y: box.y + box.height - 20 }
  const finger = await createFinger(phone)
  const tip = phone.locator('[id^=_kroTooltip]')
  const rests = [() => finger.press(place), () => phone.mouse.move(place.x, place.y)]
  for (const [i, rest] of rests.entries()) {
    await rest()
    await expect.poll(() => tip.textContent()).toContain('Sold')
    for (const sold of [4111 + i, 4222 + i, 4333 + i]) {
      await phone.evaluate(value => {
        container.standIn.change(() => (container.standIn.read('#{shop.rows}').rows[0].sold = value))
      }, sold)
      await expect.poll(() => tip.textContent()).toMatch(new RegExp(`${sold}`.replace('4', '4,?')))
      await expect.poll(() => tip.isVisible()).toBe(true)
    }
    if (i === 0) await finger.lift()
  }
})

test('scrolling the page with a finger on a bar or beside a dial keeps their values', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/offer.xml': visual(`
        <krom:dialGauge value="#{offer.days}" readOnly="false" inlineStyle="height: 150px"/>
        <krom:statusMeterGauge value="#{offer.discount}" readOnly="false" inlineStyle="height: 48px"/>
        <zov:spacer height="2000"/>`),
    },
    application: () => ({ beans: { offer: { days: 30, discount: 10 } } }),
  })
  const [dial, bar] = [phone.getByRole('slider').first(), phone.getByRole('slider').last()]
  const finger = await createFinger(phone)
  const swipe = async (from: Place, along: number, across: number) => {
    await finger.press(from)
    for (const share of [0.25, 0.5, 0.75, 1]) {
      await finger.move({ x: from.x + share * along, y: from.y + share * across })
    }
    await finger.lift()
  }
  const values = async () => [
    await read(phone, '#{offer.days}'),
    Math.round(Number(await read(phone, '#{offer.discount}'))),
  ]
  await swipe(await middleOf(bar), 90, -10)
  await expect.poll(values).toEqual([30, 75])
  for (const drawing of [bar, dial]) {
    await drawing.scrollIntoViewIfNeeded()
    const { y } = await middleOf(drawing)
    await swipe({ x: 30, y }, 10, -60)
    await expect.poll(async () => (await middleOf(drawing)).y).toBeLessThan(y)
    expect(await values()).toEqual([30, 75])
  }
})

/** Returns the tips of a chart's items, and what they should be according to the model. */
const compareTips = (page: Page, name: 'lineChart' | 'pieChart') =>
  page.evaluate(name => {
    const shapes = Array.from(document.querySelectorAll<any>(`.krom-${name} svg *`), element =>
      element._kroOwner?.getObj(),
    )
    const items = new Set<any>(
      shapes.flatMap(shape => shape?._logicalObjects?.map(({ logicalObject }: any) => logicalObject) ?? []),
    )
    const { rows } = container.standIn.read('#{shop.rows}')
    const tellRow = ({ id, sold, stock }: any) =>
      name === 'pieChart' ? `Series: ${id}\nValue: ${stock}` : `Series: Sold\nGroup: ${id}\nValue: ${sold}`
    return {
      shown: [...items].flatMap(item => (item.isSelectable?.() ? item.getDatatip() : [])).sort(),
      model: rows.map(tellRow).sort(),
    }
  }, name)

/** Another seed gives another sequence of steps. */
const SEED = 1
const STEPS = 500

test('every drawing keeps responding, whatever is touched, clicked, typed, changed and removed', async ({
  phone,
}) => {
  const drawings = ['lineChart', 'barChart', 'pieChart', 'thematicMap', 'dialGauge'] as const
  const items = (content: string) => `<zov:facet name="dataStamp">${content}</zov:facet>`
  const look = `dataSelection="multiple" selectionListener="#{shop.hear}" animationOnDataChange="auto"
    animationDuration="300" inlineStyle="height: 300px" var="row" value="#{shop.rows.collectionModel}"`
  await openFeature(phone, {
    files: {
      'pages/drawings.xml': visual(`
        <krom:lineChart rendered="#{shop.shows.lineChart}" ${look}>
          ${items('<krom:chartDataItem series="Sold" group="#{row.id}" value="#{row.sold}"/>')}
        </krom:lineChart>
        <krom:barChart rendered="#{shop.shows.barChart}" hideAndShowBehavior="withRescale" ${look}>
          ${items(`<krom:chartDataItem series="Sold" group="#{row.id}" value="#{row.sold}"/>
            <krom:chartDataItem series="Stock" group="#{row.id}" value="#{row.stock}"/>`)}
        </krom:barChart>
        <krom:pieChart rendered="#{shop.shows.pieChart}" ${look}>
          ${items('<krom:pieDataItem label="#{row.id}" value="#{row.stock}"/>')}
        </krom:pieChart>
        <krom:thematicMap rendered="#{shop.shows.thematicMap}" basemap="usa" zooming="auto" panning="auto"
          inlineStyle="height: 300px">
          <krom:areaLayer layer="states">
            <krom:areaDataLayer dataSelection="multiple" selectionListener="#{shop.hear}"
              animationOnDataChange="alphaFade" var="row"
              value="#{shop.rows.collectionModel}">
              <krom:areaLocation name="#{row.id}"><krom:area fillColor="#{row.color}" shortDesc="#{row.sold}"/>
              </krom:areaLocation>
              <krom:areaLocation name="#{row.id}"><krom:marker/></krom:areaLocation>
            </krom:areaDataLayer>
          </krom:areaLayer>
        </krom:thematicMap>
        <krom:dialGauge rendered="#{shop.shows.dialGauge}" value="#{shop.share}" readOnly="false"
          valueChangeListener="#{shop.hear}" animationOnDataChange="auto" inlineStyle="height: 200px"/>`),
    },
    application: () => {
      const states = ['TX', 'CA', 'NV', 'MT', 'KS', 'GA', 'NY', 'WA', 'MN', 'AZ']
      const rows = states.map((id, i) => ({ id, sold: 10 + i, stock: 20 - i, color: '#336699' }))
      const shop = {
        rows: new Collection(rows, { key: 'id' }),
        share: 40,
        shows: { lineChart: true, barChart: true, pieChart: true, thematicMap: true, dialGauge: true },
        heard: 0,
        hear: () => void shop.heard++,
      }
      return { beans: { shop } }
    },
  })
  await phone.setViewportSize({ width: 390, height: 1500 })
  for (const name of drawings) await phone.locator(`.krom-${name} svg`).waitFor()
  await playAtRandom(phone, STEPS, SEED)
  for (const name of drawings) await write(phone, `#{shop.shows.${name}}`, true)
  await phone.waitForTimeout(1500)
  for (const name of ['lineChart', 'pieChart'] as const) {
    const { shown, model } = await compareTips(phone, name)
    expect(shown, name).toEqual(model)
  }
  const heard = () => read(phone, '#{shop.heard}') as Promise<number>
  for (const name of drawings) {
    const drawing = phone.locator(`.krom-${name}`)
    await drawing.scrollIntoViewIfNeeded()
    // A menu may still be open, and the first tap would only close it.
    await phone.touchscreen.tap(2, 2)
    const before = await heard()
    const place = await findItem(phone, name)
    await phone.touchscreen.tap(place.x, place.y)
    await expect.poll(heard, { message: name }).toBeGreaterThan(before)
  }
}, 90_000)

const KEYS = [
  'Tab',
  'ArrowLeft',
  'ArrowDown',
  'Enter',
  'Space',
  'Escape',
  'BracketLeft',
  'Control+ArrowRight',
]

/** Takes random steps with fingers, a mouse, keys and the model. */
async function playAtRandom(page: Page, steps: number, seed: number): Promise<void> {
  const roll = createRandom(seed)
  const session = await page.context().newCDPSession(page)
  const { width, height } = page.viewportSize()!
  const place = () => ({ x: roll(width), y: roll(height) })
  const near = ({ x, y }: Place) => ({ x: x + roll(81) - 40, y: y + roll(81) - 40 })
  let fingers: Place[] = []
  const touch = (type: string, touchPoints: Place[]) =>
    session.send('Input.dispatchTouchEvent', {
      type: type as 'touchStart',
      touchPoints: touchPoints.map((point, id) => ({ ...point, id })),
    })
  const plays: (() => Promise<unknown>)[] = [
    async () => {
      if (fingers.length > 1) return
      fingers.push(place())
      await touch('touchStart', fingers)
    },
    async () => {
      if (!fingers.length) return
      fingers = fingers.map(near)
      await touch('touchMove', fingers)
    },
    async () => {
      if (!fingers.length) return
      fingers = []
      await touch(roll(5) ? 'touchEnd' : 'touchCancel', [])
    },
    async () => {
      const { x, y } = place()
      await page.mouse.move(x, y)
      if (roll(2)) await (roll(2) ? page.mouse.down() : page.mouse.up())
    },
    () => page.mouse.wheel(0, roll(400) - 200),
    () => page.keyboard.press(KEYS[roll(KEYS.length)]!),
    () => page.waitForTimeout(roll(10) ? 1 : 250),
    () =>
      page.evaluate(
        ([at, value, what, state]) => {
          const { standIn } = container
          const { rows } = standIn.read('#{shop.rows}')
          const { shows } = standIn.read('#{shop}')
          standIn.change(() => {
            const name = Object.keys(shows)[value % 5]!
            if (what === 0) shows[name] = !shows[name]
            else if (what === 1 && rows.length > 2) rows.splice(at % rows.length, 1)
            else if (what === 2 && !rows.some((row: any) => row.id === state))
              rows.unshift({ ...rows[0], id: state })
            else rows[at % rows.length].sold = value
          })
          standIn.write('#{shop.share}', value)
        },
        [roll(100), roll(100), roll(8), ['FL', 'OR', 'CO', 'ME'][roll(4)]] as const,
      ),
  ]
  for (let step = 0; step < steps; step++) await plays[roll(plays.length)]!()
  if (fingers.length) await touch('touchEnd', [])
  await page.mouse.up()
}

/** Zooms a map out, and drags it back into view. */
async function bringBack(page: Page): Promise<void> {
  const map = page.locator('.krom-thematicMap svg')
  const middleOf = ({ x, y, width, height }: DOMRect) => ({ x: x + width / 2, y: y + height / 2 })
  const center = middleOf((await map.boundingBox()) as DOMRect)
  await page.mouse.move(center.x, center.y)
  for (let i = 0; i < 20; i++) await page.mouse.wheel(0, 500)
  const finger = await createFinger(page)
  for (let i = 0; i < 50; i++) {
    const areas = middleOf((await map.locator('path').first().locator('..').boundingBox()) as DOMRect)
    const [dx, dy] = [center.x - areas.x, center.y - areas.y].map(way => Math.max(-120, Math.min(way, 120)))
    if (Math.hypot(dx!, dy!) < 10) return
    await finger.press(center)
    await finger.move({ x: center.x + dx! / 2, y: center.y + dy! / 2 })
    await finger.move({ x: center.x + dx!, y: center.y + dy! })
    await finger.lift()
  }
}

/** Returns a place where a tap selects something or sets the value of a gauge. */
async function findItem(page: Page, name: string): Promise<Place> {
  if (name === 'thematicMap') await bringBack(page)
  const { x, y, width, height } = (await page.locator(`.krom-${name}`).boundingBox())!
  if (name === 'dialGauge') return { x: x + width / 2 - 40, y: y + height / 2 }
  const found = await page.evaluate(
    box => {
      for (let at = 0; at < 2500; at++) {
        const [x, y] = [box.x + ((at % 50) * box.width) / 50, box.y + (Math.floor(at / 50) * box.height) / 50]
        let shape = (document.elementFromPoint(x, y) as any)?._kroOwner?.getObj()
        while (shape && !shape._logicalObjects) shape = shape.getParent()
        if (shape?._logicalObjects.some((known: any) => known.logicalObject.isSelectable?.())) return { x, y }
      }
      return undefined
    },
    { x, y, width, height },
  )
  if (!found) throw new Error(`Nothing in the ${name} can be selected.`)
  return found
}
