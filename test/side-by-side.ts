import { chromium } from 'playwright-core'
import { findChromium } from '../build/chromium.ts'
import { serve } from '../build/serve.ts'

const SLOWDOWN = 4

/** The steps that are measured after the first display, by name, such as new data or moves of the pointer. */
export type Steps = Record<string, (() => void)[]>

/** Each function draws into a host of its own, and returns the steps to measure. */
export type Candidates = Record<string, (host: HTMLElement) => Steps>

/**
 * Lets several libraries draw the same in one page on a slow phone, in turn, and prints how long each step takes:
 * medians in milliseconds, including layout. `prepare` runs in the page and can use the globals of the scripts.
 */
export async function measureSideBySide(
  title: string,
  scripts: readonly string[],
  rounds: number,
  prepare: () => Candidates,
): Promise<void> {
  const site = await serve(0)
  const browser = await chromium.launch({ executablePath: findChromium() })
  const page = await browser.newPage()
  await page.addInitScript('globalThis.__name = value => value') // tsx inserts calls to it
  await page.goto(`${site.address}charts.html`)
  for (const script of scripts) await page.addScriptTag({ path: `node_modules/${script}` })
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  const times: Times = await page.evaluate(`(${measure})((${prepare})(), ${rounds})`)
  console.log(`\n${title}`)
  console.table(mapValues(times, steps => mapValues(steps, median)))
  await browser.close()
  site.close()
}

type Times = Record<string, Record<string, number[]>>

/** Runs in the page. */
async function measure(candidates: Candidates, rounds: number): Promise<Times> {
  const times: Times = {}
  const idle = () => new Promise(done => requestAnimationFrame(() => setTimeout(done, 20)))
  for (let round = 0; round <= rounds; round++) {
    for (const [name, draw] of Object.entries(candidates)) {
      const host = document.createElement('div')
      document.body.replaceChildren(host)
      const timed = async <Result>(what: string, act: () => Result): Promise<Result> => {
        await idle()
        const start = performance.now()
        const result = act()
        document.body.getBoundingClientRect()
        const runs = ((times[name] ??= {})[what] ??= [])
        // The first round warms up.
        if (round > 0) runs.push(performance.now() - start)
        return result
      }
      const steps = await timed('first display', () => draw(host))
      for (const [what, acts] of Object.entries(steps)) for (const act of acts) await timed(what, act)
    }
  }
  return times
}

const median = (values: number[]) => Number(values.sort((a, b) => a - b)[values.length >> 1]!.toFixed(1))

function mapValues<Value, Result>(
  record: Record<string, Value>,
  map: (value: Value) => Result,
): Record<string, Result> {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, map(value)]))
}
