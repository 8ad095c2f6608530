import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'

/** Calls the page's function `draw` many times, and expects no more nodes, listeners and heap than early on. */
export async function expectNothingLeft(page: Page, drawings: number): Promise<void> {
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('Performance.enable')
  const draw = (count: number) =>
    page.evaluate(async times => {
      for (let i = 0; i < times; i++) await (window as any).draw()
    }, count)
  const measure = async () => {
    // The browser keeps the last thousand lines of the console, and the objects in them.
    await devTools.send('Runtime.discardConsoleEntries')
    await devTools.send('HeapProfiler.collectGarbage')
    const { metrics } = await devTools.send('Performance.getMetrics')
    const read = (name: string) => metrics.find(metric => metric.name === name)!.value
    return { nodes: read('Nodes'), listeners: read('JSEventListeners'), heap: read('JSHeapUsedSize') }
  }
  await draw(100)
  const early = await measure()
  await draw(drawings)
  // What the last drawings have started may still be running.
  await vi.waitFor(async () => {
    const late = await measure()
    expect(late.nodes).toBeLessThanOrEqual(early.nodes)
    expect(late.listeners).toBeLessThanOrEqual(early.listeners)
    // The browser still compiles code. If each drawing leaked one object, the heap would grow by half.
    expect(late.heap).toBeLessThan(early.heap * 1.2)
  }, 5000)
}
