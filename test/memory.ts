import type { Page } from 'playwright-core'
import { expect } from 'vitest'

/** Calls the page's function `draw` so many times, and expects nodes, listeners and heap to be as after the first ones. */
export async function expectNothingLeft(page: Page, drawings: number): Promise<void> {
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('Performance.enable')
  const measureAfter = async (count: number) => {
    await page.evaluate(times => {
      for (let i = 0; i < times; i++) (window as any).draw()
    }, count)
    await devTools.send('HeapProfiler.collectGarbage')
    const { metrics } = await devTools.send('Performance.getMetrics')
    const read = (name: string) => metrics.find(metric => metric.name === name)!.value
    return { nodes: read('Nodes'), listeners: read('JSEventListeners'), heap: read('JSHeapUsedSize') }
  }
  const early = await measureAfter(100)
  const late = await measureAfter(drawings)
  // A busy browser may keep some of the early garbage a little longer.
  expect(late.nodes).toBeLessThanOrEqual(early.nodes)
  expect(late.listeners).toBeLessThanOrEqual(early.listeners)
  // The browser still compiles; one lost object a drawing would add half of the heap.
  expect(late.heap).toBeLessThan(early.heap * 1.2)
}
