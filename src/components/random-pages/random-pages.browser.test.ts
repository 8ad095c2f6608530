import { expect, test, vi } from 'vitest'
import '#legend'
import '#chart'
import '#gauge'
import '../../styles/krom.css'
import '../../styles/zov.css'
import '../../toolkit/svg/index.ts'
import type { Container } from '#container'
import { removeVariable } from '#el'
import { showPage } from '../../page/test-support.ts'
import '../carousel/index.ts'
import '../common-tags/publish.ts'
import '../converter/index.ts'
import '../input-date/index.ts'
import '../input-number-slider/index.ts'
import '../krom/index.ts'
import '../list-view/index.ts'
import '../page-transitions/publish.ts'
import '../panel-splitter/index.ts'
import '../panels/index.ts'
import '../selects/index.ts'
import { createRandom } from '../../../test/random.ts'
import { describePage } from './describe-page.ts'
import { createModel } from './model.ts'
import { writePage } from './write-page.ts'

/** More pages: `VITE_FIRST_PAGE=1000 VITE_PAGES=500 npx vitest run random-pages` */
const FIRST_PAGE = Number(import.meta.env['VITE_FIRST_PAGE'] ?? 0)
const PAGES = Number(import.meta.env['VITE_PAGES'] ?? 40)
/** In milliseconds. Longer than the lag of the responses. */
const PAUSE = 20
/** The number of pauses after which a page that is still not complete is compared as it is. */
const PATIENCE = 100

const sleep = (time: number) => new Promise(resolve => setTimeout(resolve, time))

/** Shows a page that knows nothing of the model yet. */
async function show(content: string, m: object): Promise<Container> {
  for (const name of ['m', 'texts']) removeVariable(name)
  const application = { beans: { m }, bundles: { texts: { hello: 'Hello' } } }
  return showPage(`<zov:view xmlns:krom="urn:quorix:tavoqv:krom">${content}</zov:view>`, application)
}

/** Resolves with what the page shows when nothing has changed for a while. */
async function settle(container: Container): Promise<string[]> {
  const isDrawn = () => !document.querySelector('.zov-node[class*=krom-]:not(:has(svg))')
  let lines: string[] = []
  for (let calm = 0, requests = 0, pauses = 0; calm < 3 && pauses < PATIENCE; calm++, pauses++) {
    await sleep(PAUSE)
    const now = describePage()
    if (!isDrawn() || container.requests.length !== requests || String(now) !== String(lines)) calm = 0
    requests = container.requests.length
    lines = now
  }
  return lines
}

/** Returns what is on a page after many changes of the model, and on a page that is only shown afterwards. */
async function play(seed: number): Promise<{ changed: string[]; fresh: string[] }> {
  const random = createRandom(seed)
  const content = writePage(random)
  const { m, change } = createModel(random)
  const container = await show(content, m)
  container.lag = () => random(3) * 8
  for (let step = random(12); step >= 0; step--) {
    container.change(change)
    if (random(2)) await sleep(random(20))
  }
  const changed = await settle(container)
  return { changed, fresh: await settle(await show(content, m)) }
}

test('a page that has followed many changes of the model looks like a new one', {
  timeout: PAGES * 3000,
}, async () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  for (let seed = FIRST_PAGE; seed < FIRST_PAGE + PAGES; seed++) {
    const { changed, fresh } = await play(seed)
    expect(changed, `page ${seed}`).toEqual(fresh)
  }
  expect(log.mock.calls.filter(([line]) => /TypeError|ReferenceError/.test(line))).toEqual([])
})
