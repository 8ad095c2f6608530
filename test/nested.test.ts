import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { openFeature, view } from './feature.ts'
import { createFinger, middleOf } from './finger.ts'
import { test } from './harness.ts'

/** What the Java layer has heard since it was last asked. */
const heard = (page: Page): Promise<string[]> => page.evaluate(() => (globalThis as any).heard.splice(0))

test('what is done in a list or a carousel means nothing to the row around it', async ({ phone }) => {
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
})
