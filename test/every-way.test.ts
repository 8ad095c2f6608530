import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { waitUntilIdle } from './feature.ts'
import { press, test } from './harness.ts'

/** What a page needs before its commands lead to another page. */
const PREPARATIONS: Record<string, (page: Page) => Promise<void>> = {
  async '/newCustomer/form'(page) {
    await page.getByLabel('Company').fill('Finch & Sons')
    await page.getByLabel('Town').fill('Bristol')
  },
  async '/newOrder/lines'(page) {
    await page.getByLabel('Quantity').fill('100')
    await press(page, 'Add to order')
    await page.getByText('100 ×').waitFor()
  },
}

test('every command of the sample leads to a page, every page leads back, and the console stays empty', {
  timeout: 180_000,
}, async ({ phone }) => {
  const lines: string[] = []
  // Chromium logs advice of its own, which its console does not show by default.
  phone.on('console', message => String(message.type()) !== 'verbose' && lines.push(message.text()))
  await phone.goto('')
  await phone.getByLabel('Username').fill('ada')
  await phone.getByLabel('Password').fill('welcome')
  await press(phone, 'Login')
  await phone.getByRole('link').first().waitFor()
  for (const feature of await phone.getByRole('link').allInnerTexts()) {
    const seen = new Set<string>()
    // Each outcome is followed from the first page of its feature. New pages add their own outcomes.
    const ways: string[][] = [[]]
    for (const way of ways) {
      await phone.getByRole('link', { name: feature }).tap()
      await phone.getByRole('heading', { name: feature }).waitFor()
      for (const outcome of way) await follow(phone, outcome)
      const view = await findView(phone)
      if (!seen.has(view)) {
        const outcomes = new Set(await findOutcomes(phone))
        for (const outcome of outcomes) if (outcome && outcome !== '__back') ways.push([...way, outcome])
      }
      seen.add(view)
      while ((await findOutcomes(phone)).includes('__back')) await follow(phone, '__back')
      await press(phone, 'Home')
    }
  }
  await press(phone, 'Log out')
  await phone.waitForURL(/login/)
  expect(lines).toEqual([])
})

/** Taps the control with this outcome, and waits for another view. */
async function follow(page: Page, outcome: string): Promise<void> {
  const view = await findView(page)
  if (outcome !== '__back') await PREPARATIONS[view]?.(page)
  await page
    .locator(`.current ${WAYS}`)
    .nth((await findOutcomes(page)).indexOf(outcome))
    .tap()
  await expect.poll(() => findView(page), { message: `"${outcome}" of ${view}` }).not.toBe(view)
}

const WAYS = ':is(.zov-commandButton, .zov-commandLink, .zov-listItem)'

/** Returns the outcomes of all controls on the page, in the order of the page. */
function findOutcomes(page: Page): Promise<(string | undefined)[]> {
  return page
    .locator(`.current ${WAYS}`)
    .evaluateAll(elements =>
      elements.map(element => $(element).data('zovNode')?.getTag().getAttribute('action')),
    )
}

/** Returns the current view when nothing moves or loads any more. */
async function findView(page: Page): Promise<string> {
  await page.waitForFunction(`!document.querySelector('.zov-view-container:not(.current)')`)
  await waitUntilIdle(page)
  return page.evaluate('tavo.qv.internal.controller.ViewHistory.peek().viewId')
}
