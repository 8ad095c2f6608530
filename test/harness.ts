import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core'
import { test as base, expect } from 'vitest'
import { findChromium } from '../build/chromium.ts'
import { type Site, serve } from '../build/serve.ts'

interface Fixtures {
  site: Site
  browser: Browser
  /** Console errors that the test expects. Any other one makes it fail. */
  expectedErrors: RegExp[]
  open(device: BrowserContextOptions): Promise<Page>
  /** A page on a phone with a touch screen. Open `login.html` or a feature in it. */
  phone: Page
  /** A page on a tablet with a mouse. */
  tablet: Page
}

export const PHONE = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }
export const ANDROID = {
  ...PHONE,
  userAgent: 'Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 Chrome/130.0.0.0 Mobile Safari/537.36',
}
export const TABLET = { viewport: { width: 1024, height: 768 } }

/** Runs the built package and the sample in Chromium. Control the stand-in through `container.standIn`. */
export const test = base.extend<Fixtures>({
  site: [
    // biome-ignore lint/correctness/noEmptyPattern: vitest reads what a fixture needs from its pattern
    async ({}, use) => {
      const site = await serve(0)
      await use(site)
      site.close()
    },
    { scope: 'worker' },
  ],
  browser: [
    // biome-ignore lint/correctness/noEmptyPattern: see above
    async ({}, use) => {
      const browser = await chromium.launch({ executablePath: findChromium() })
      await use(browser)
      await browser.close()
    },
    { scope: 'worker' },
  ],
  expectedErrors: async ({ task: _ }, use) => use([]),
  open: async ({ site, browser, expectedErrors }, use) => {
    const errors: string[] = []
    const contexts = new Set<{ close(): Promise<void> }>()
    await use(async device => {
      const context = await browser.newContext({ baseURL: site.address, ...device })
      contexts.add(context)
      context.setDefaultTimeout(20_000) // ends before the test times out, and so reports what was missing
      const page = await context.newPage()
      page.on('console', message => {
        // Without the address, nobody could tell what was not found.
        const path = message.location().url.replace(site.address, '')
        if (message.type() === 'error') errors.push(`${message.text()} ${path}`)
      })
      page.on('pageerror', error => errors.push(String(error)))
      return page
    })
    for (const context of contexts) await context.close()
    expect(errors.filter(error => !expectedErrors.some(expected => expected.test(error)))).toEqual([])
  },
  phone: async ({ open }, use) => use(await open(PHONE)),
  tablet: async ({ open }, use) => use(await open(TABLET)),
})

/** Taps a button when it exists and no page transition is running. Pages in transition ignore taps. */
export async function press(page: Page, name: string): Promise<void> {
  const button = page.getByRole('button', { name, exact: true })
  await button.first().waitFor()
  await page.waitForFunction(`!document.querySelector('.zov-view-container:not(.current)')`)
  await button.tap()
}
