import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Collection as CollectionClass } from '../src/container/index.ts'
import { openFeature } from './feature.ts'
import { test } from './harness.ts'

declare const Collection: typeof CollectionClass

const view = (content: string) => `<zov:view xmlns:zov="urn:quorix:tavoqv:zov">${content}</zov:view>`

const carousel = (attributes = '') => `
  <zov:carousel id="products" value="#{bindings.products.collectionModel}" var="row" ${attributes}>
    <zov:facet name="nodeStamp">
      <zov:carouselItem text="#{row.name}"><zov:outputText value="#{row.name}"/></zov:carouselItem>
    </zov:facet>
  </zov:carousel>`

/** Forty products, of which the web view gets 25 at a time. */
const application = () => {
  const rows = Array.from({ length: 40 }, (_, at) => ({ id: `P${at + 1}`, name: `Product ${at + 1}` }))
  const products = new Collection(rows, { key: 'id' })
  return { beans: { state: { locked: false } }, bindings: { 'pages/products.xml': { products } } }
}

async function open(page: Page, content: string, query?: string): Promise<void> {
  await openFeature(page, { files: { 'pages/products.xml': view(content) }, application }, query)
  await page.locator('.p_ZOVSelected').first().waitFor()
}

const button = (page: Page, direction: 'next' | 'previous') => page.getByTitle(`to the ${direction} item`)

async function expectPosition(page: Page, number: number, count = 40): Promise<void> {
  await page.getByText(`${number} of ${count}`, { exact: true }).waitFor()
  await page.locator('.p_ZOVSelected').getByText(`Product ${number}`, { exact: true }).waitFor()
}

/** The left edges of an item, frame by frame, until it stands still. */
function watch(page: Page, item: number): Promise<number[]> {
  return page.evaluate(async key => {
    const element = document.querySelector(`[data-zovRk=${key}]`)!
    const seen: number[] = []
    while (seen.length < 5 || new Set(seen.slice(-5)).size > 1 || seen[0] === seen.at(-1)) {
      await new Promise(requestAnimationFrame)
      seen.push(element.getBoundingClientRect().left)
    }
    return [...new Set(seen)]
  }, `P${item}`)
}

test('a tap on an arrow turns the strip by one item, frame by frame, to its exact place', async ({
  phone,
  tablet,
}) => {
  for (const page of [phone, tablet]) {
    await open(page, carousel())
    const place = await page.locator('.p_ZOVSelected').boundingBox()
    const frames = watch(page, 2)
    await (page === phone ? button(page, 'next').tap() : button(page, 'next').click())
    await expectPosition(page, 2)
    expect((await frames).length).toBeGreaterThan(3)
    expect(await page.locator('.p_ZOVSelected').boundingBox()).toEqual(place)
  }
})
