import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'

/** Calls the page's function `draw` so many times, and expects nodes, listeners and heap to be as after the first ones. */
export async function expectNothingLeft(page: Page, drawings: number): Promise<void> {
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('Performance.enable')
  const draw = (count: number) =>
    page.evaluate(async times => {
      for (let i = 0; i < times; i++) await (window as any).draw()
    }, count)
  const measure = async () => {
    // The browser keeps the last thousand lines of the console.
    await devTools.send('Runtime.discardConsoleEntries')
    await devTools.send('HeapProfiler.collectGarbage')
    const { metrics } = await devTools.send('Performance.getMetrics')
    const read = (name: string) => metrics.find(metric => metric.name === name)!.value
    return { nodes: read('Nodes'), listeners: read('JSEventListeners'), heap: read('JSHeapUsedSize') }
  }
  await draw(100)
  const early = await measure()
  await draw(drawings)
  // What the last drawings have begun may still be at its end.
  await vi.waitFor(async () => {
    const late = await measure()
    expect(late.nodes).toBeLessThanOrEqual(early.nodes)
    expect(late.listeners).toBeLessThanOrEqual(early.listeners)
    // The browser still compiles; one lost object a drawing would add half of the heap.
    expect(late.heap).toBeLessThan(early.heap * 1.2)
  }, 5000)
}
