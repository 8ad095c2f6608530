import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { openFeature, view, write } from './feature.ts'
import { createFinger, middleOf } from './finger.ts'
import { test } from './harness.ts'

/** Returns what the Java layer has recorded since the last call. */
const heard = (page: Page): Promise<string[]> => page.evaluate(() => (globalThis as any).heard.splice(0))

test('gestures in a nested list or carousel do not affect the row around it', async ({ phone }) => {
  const swipe = '<zov:actionListener type="swipeLeft" binding="#{m.deleteInner}"/>'
  await openFeature(phone, {
    files: {
      'pages/a.xml': view(`
        <zov:listView var="c" value="#{m.customers}"><zov:listItem actionListener="#{m.outer}">
          <zov:actionListener type="swipeLeft" binding="#{m.deleteOuter}"/>
          <zov:listView var="o" value="#{c.orders}"><zov:listItem actionListener="#{m.inner}">${swipe}
            <zov:outputText value="#{o.name}"/></zov:listItem></zov:listView>
          <zov:carousel value="#{c.pictures}" var="p" inlineStyle="height:160px"><zov:facet name="nodeStamp">
            <zov:carouselItem text="#{p.name}"><zov:outputText value="#{p.name}"/></zov:carouselItem>
          </zov:facet></zov:carousel>
        </zov:listItem></zov:listView>`),
    },
    application: () => {
      const heard: string[] = ((globalThis as any).heard = [])
      const tell = (name: string) => () => void heard.push(name)
      const customers = [
        {
          orders: [{ name: 'Tea' }, { name: 'Jam' }],
          pictures: [{ name: 'One' }, { name: 'Two' }, { name: 'Three' }],
        },
      ]
      const names = ['outer', 'inner', 'deleteOuter', 'deleteInner']
      return { beans: { m: { customers, ...Object.fromEntries(names.map(name => [name, tell(name)])) } } }
    },
  })
  const order = phone.getByText('Jam')
  await order.tap()
  await expect.poll(() => heard(phone)).toEqual(['inner'])
  const finger = await createFinger(phone)
  const left = async (from: { x: number; y: number }) => {
    await finger.press(from)
    for (let way = 10; way <= 120; way += 10) await finger.move({ x: from.x - way, y: from.y })
    await finger.lift()
    await phone.waitForTimeout(700)
  }
  await left(await middleOf(order))
  expect(await heard(phone)).toEqual(['deleteInner'])
  await left(await middleOf(phone.locator('.p_ZOVSelected')))
  expect(await heard(phone)).toEqual([])
  expect(await phone.locator('.p_ZOVSelected').textContent()).not.toBe('One')
  for (const direction of ['previous', 'next']) await phone.getByTitle(`to the ${direction} item`).tap()
  const atSide = phone.locator('.zov-carousel_item:not(.p_ZOVSelected)').filter({ visible: true }).first()
  const { x, y } = (await atSide.boundingBox())!
  await phone.touchscreen.tap(x + 4, y + 40)
  await phone.locator('.zov-carousel_spin-bar').tap({ position: { x: 4, y: 16 } })
  expect(await heard(phone)).toEqual([])
})

test('a nested list folds, grows and reorders without affecting the row around it', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/a.xml': view(`
        <zov:listView id="outer" var="c" value="#{m.customers}" moveListener="#{m.moveOuter}" editMode="#{m.isEditing}">
          <zov:listItem actionListener="#{m.outer}">
            <zov:actionListener type="tapHold" binding="#{m.hold}"/>
            <zov:listView var="o" value="#{c.orders}" moveListener="#{m.moveInner}" editMode="#{m.isEditing}"
                fetchSize="3" dividerAttribute="kind" collapsibleDividers="true">
              <zov:listItem actionListener="#{m.inner}"><zov:outputText value="#{o.name}"/></zov:listItem>
            </zov:listView>
          </zov:listItem>
        </zov:listView>`),
    },
    application: () => {
      const heard: string[] = ((globalThis as any).heard = [])
      const tell = (name: string) => () => void heard.push(name)
      const orders = ['Tea', 'Milk', 'Jam', 'Honey'].map(name => ({
        name,
        kind: name > 'K' ? 'Drinks' : 'Food',
      }))
      const names = ['outer', 'inner', 'moveOuter', 'moveInner', 'hold']
      const m = { customers: [{ orders }], isEditing: false }
      return { beans: { m: { ...m, ...Object.fromEntries(names.map(name => [name, tell(name)])) } } }
    },
  })
  const drinks = phone.getByText('Drinks')
  await drinks.tap()
  await phone.getByText('Tea').waitFor({ state: 'hidden' })
  await drinks.locator('..').press('Enter')
  await phone.getByText('Tea').waitFor()
  await phone.getByText('Load More').tap()
  await phone.getByText('Honey').waitFor()
  const finger = await createFinger(phone)
  await finger.press(await middleOf(drinks))
  await phone.waitForTimeout(1000)
  await finger.lift()
  expect(await heard(phone)).toEqual([])

  await write(phone, '#{m.isEditing}', true)
  const handle = phone.locator('.zov-listItem', { hasText: /^Honey$/ }).locator('.zov-listItem-handle')
  const from = await middleOf(handle)
  await finger.press(from)
  for (let way = 5; way <= 60; way += 5) await finger.move({ x: from.x, y: from.y - way })
  await finger.lift()
  await expect.poll(() => heard(phone)).toEqual(['moveInner'])
  expect(await phone.locator('.move, .zov-listItem-drop-spacer').count()).toBe(0)
})
