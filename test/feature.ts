import { readFile } from 'node:fs/promises'
import type { Page } from 'playwright-core'
import type { Application } from '../src/container/index.ts'

export interface Feature {
  /** Files of the feature's "public_html" folder by path, such as "pages/first.xml". */
  files: Record<string, string>
  /** The Java layer behind it. It runs in the page: it sees `Collection` and nothing of the test. Without it there is no phone. */
  application?: () => Application
}

/** A page document with this content. */
export const view = (content: string, attributes = '') =>
  `<zov:view xmlns:zov="urn:quorix:tavoqv:zov" ${attributes}>${content}</zov:view>`

const toCase = ([outcome, activity]: string[]) => `
  <control-flow-case>
    <from-outcome>${outcome}</from-outcome>
    <to-activity-id>${activity}</to-activity-id>
    <transition>turn</transition>
  </control-flow-case>`

/** A configuration with a view for each page, and cases from the first one to the others, by their names. */
export const flow = (...pages: string[]) => `
  <tavoc-mobile-config>
    ${pages.map(page => `<view id="${page}"><page>/pages/${page}.xml</page></view>`).join('')}
    <control-flow-rule>
      <from-activity-id>${pages[0]}</from-activity-id>
      ${pages.map(page => toCase([page, page])).join('')}
    </control-flow-rule>
  </tavoc-mobile-config>`

/** What the model behind the page has for an expression. */
export const read = (page: Page, expression: string): Promise<unknown> =>
  page.evaluate(name => (globalThis as any).container.standIn.read(name), expression)

/** Changes the model, which tells the page. */
export const write = (page: Page, expression: string, value: unknown): Promise<unknown> =>
  page.evaluate(pair => (globalThis as any).container.standIn.write(...pair), [expression, value])

/** Waits for the loading indicator to be gone. */
export const waitUntilIdle = (page: Page): Promise<void> =>
  page.locator('#zov-loading.hidden').waitFor({ state: 'attached' })

/** The console says what is wrong, and nothing of the times that the package notes. */
const QUIET = `
  tavo.qv.log.Framework.init(tavo.qv.log.level.WARNING)
  tavo.qv.log.Performance.init(tavo.qv.log.level.SEVERE)`

/** Opens a small feature that a test writes itself, beginning with its first file. */
export async function openFeature(page: Page, feature: Feature, query = ''): Promise<void> {
  await page.goto((await serveFeature(page, feature)) + query)
}

/** Has the page find a small feature, and answers the address to open. */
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
