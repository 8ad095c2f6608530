import { bench, describe, expect, vi } from 'vitest'
import { cdp } from 'vitest/browser'
import { registerRenderers, type ZovNode } from '#page'
import { showPage } from '../../page/test-support.ts'
import '../../styles/zov.css'
import './index.ts'

registerRenderers('zov', {
  page(node: ZovNode) {
    const root = document.createElement('main')
    root.append(...node.renderSubNodes())
    return root
  },
})

const SPINS = 20

// Suppresses the log of the runtime.
const { log } = console
console.log = () => {}

describe('spins on a phone, at a quarter of the speed', () => {
  for (const count of [25, 200, 1000]) {
    const frames: number[] = []
    const gaps: number[] = []
    bench(
      `${count} items`,
      async () => {
        const seen = await watchSpin()
        frames.push(seen.frames)
        gaps.push(seen.longestGap)
      },
      {
        iterations: SPINS,
        time: 0,
        warmupIterations: 0,
        warmupTime: 0,
        async setup() {
          await show(count)
          await throttle(4)
        },
        async teardown(_task, mode) {
          await throttle(1)
          if (mode !== 'run') return
          log(`${count} items: ${median(frames)} frames, longest gap ${median(gaps).toFixed(0)} ms`)
        },
      },
    )
  }
})

async function show(count: number): Promise<void> {
  const products = Array.from({ length: count }, (_, at) => ({ name: `Product ${at}` }))
  await showPage(
    `<zov:carousel id="products" value="#{stock${count}.products}" var="row">
      <zov:facet name="nodeStamp"><zov:carouselItem text="#{row.name}"/></zov:facet>
    </zov:carousel>`,
    { beans: { [`stock${count}`]: { products } } },
  )
  await vi.waitFor(() => expect(document.querySelector('.p_ZOVSelected')?.clientWidth).toBeGreaterThan(0))
}

/** Turns the strip by a button, and counts the frames during the 500 ms that this takes. */
async function watchSpin(): Promise<{ frames: number; longestGap: number }> {
  const direction = document.querySelector('.zov-carousel_spin-info')!.textContent!.startsWith('1 ')
    ? 'n'
    : 'p'
  document.getElementById(`products::s${direction}`)!.click()
  const times = [performance.now()]
  while (times.at(-1)! - times[0]! < 500) {
    await new Promise(requestAnimationFrame)
    times.push(performance.now())
  }
  const gaps = times.slice(1).map((time, at) => time - times[at]!)
  return { frames: gaps.length, longestGap: Math.max(...gaps) }
}

function throttle(rate: number): Promise<unknown> {
  return (cdp() as any).send('Emulation.setCPUThrottlingRate', { rate })
}

function median(values: number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)]!
}
