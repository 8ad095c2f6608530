import { readFile } from 'node:fs/promises'
import type { Page } from 'playwright-core'
import type { Application } from '../src/container/index.ts'

export interface Feature {
  /** Files of the feature's "public_html" folder by path, such as "pages/first.xml". */
  files: Record<string, string>
  /**
   * Creates the Java layer behind the feature. It runs in the page, where it has `Collection` but nothing of the test.
   * Without it, the page runs without a phone.
   */
  application?: () => Application
}

/** Returns a page document with this content. */
export const view = (content: string, attributes = '') =>
  `<zov:view xmlns:zov="urn:quorix:tavoqv:zov" ${attributes}>${content}</zov:view>`

const toCase = ([outcome, activity]: string[]) => `
  <control-flow-case>
    <from-outcome>${outcome}</from-outcome>
    <to-activity-id>${activity}</to-activity-id>
    <transition>turn</transition>
  </control-flow-case>`

/** Returns a configuration with a view for each page, and cases from the first page to each one by its name. */
export const flow = (...pages: string[]) => `
  <tavoc-mobile-config>
    ${pages.map(page => `<view id="${page}"><page>/pages/${page}.xml</page></view>`).join('')}
    <control-flow-rule>
      <from-activity-id>${pages[0]}</from-activity-id>
      ${pages.map(page => toCase([page, page])).join('')}
    </control-flow-rule>
  </tavoc-mobile-config>`

/** Returns the value that the Java layer has for an expression. */
export const read = (page: Page, expression: string): Promise<unknown> =>
  page.evaluate(name => (globalThis as any).container.standIn.read(name), expression)

/** Changes a value in the Java layer, which notifies the page. */
export const write = (page: Page, expression: string, value: unknown): Promise<unknown> =>
  page.evaluate(pair => (globalThis as any).container.standIn.write(...pair), [expression, value])

/** Waits until the loading indicator is hidden. */
export const waitUntilIdle = (page: Page): Promise<void> =>
  page.locator('#zov-loading.hidden').waitFor({ state: 'attached' })

/** Limits the console to warnings and errors, without measured times. */
const QUIET = `
  tavo.qv.log.Framework.init(tavo.qv.log.level.WARNING)
  tavo.qv.log.Performance.init(tavo.qv.log.level.SEVERE)`

/** Opens a small feature written for a test, starting with its first file. */
export async function openFeature(page: Page, feature: Feature, query = ''): Promise<void> {
  await page.goto((await serveFeature(page, feature)) + query)
}

/** Makes the page find a small feature, and returns the address to open. */
export async function serveFeature(page: Page, { files, application }: Feature): Promise<string> {
  const script = application
    ? `${await readFile('dist-sample/container/stand-in.js', 'utf8')}${QUIET}\nstartContainer((${application})())`
    : undefined
  await page.route('**/container/*', route => {
    if (!script) return route.fulfill({ contentType: 'text/javascript', body: '' })
    if (!route.request().url().endsWith('device-integration.js')) return route.fallback()
    return route.fulfill({ contentType: 'text/javascript', body: script })
  })
  await page.route('**/test-feature/public_html/**', route => {
    const path = decodeURIComponent(new URL(route.request().url()).pathname.split('/public_html/')[1]!)
    const body = files[path] ?? DEFAULTS[path]
    return route.fulfill(body === undefined ? { status: 404 } : { contentType: 'text/xml', body })
  })
  const [first] = Object.keys(files)
  return `bootstrap.html?featureRoot=test-feature&file=${first}`
}

const DEFAULTS: Record<string, string> = {
  'tavoc-mobile-config.xml': '<tavoc-mobile-config/>',
}
