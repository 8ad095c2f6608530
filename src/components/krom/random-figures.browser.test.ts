import { afterEach, expect, test, vi } from 'vitest'
import { createRandom } from '../../../test/random.ts'
import { type Sale, showSales } from './test-support.ts'

const STEPS = 60
const SEEDS = [1, 2, 3, 4, 5, 6]

const shapesIn = (id: string, selector: string) => [...document.querySelectorAll(`#${id} svg ${selector}`)]
const textsIn = (id: string) => shapesIn(id, 'text').map(text => text.textContent!)
const numbersOf = (shape: Element | undefined, name: string) =>
  Array.from((shape?.getAttribute(name) ?? '').matchAll(/-?[\d.]+(?:e-?\d+)?/g), Number)
const widthOf = (shape: Element | undefined) => Number(shape?.getAttribute('width') ?? 0)

/** Whether a label shows the value: "1.2K" is 1200, give or take what the label leaves out. */
function says(text: string, value: number): boolean {
  const [, digits, suffix] = /^(-?[\d,.]+)([KMBT]?)%?$/.exec(text.replaceAll(/[\u200e\u00a0]/g, '')) ?? []
  if (!digits) return false
  const unit = 1000 ** ' KMBT'.indexOf(suffix || ' ')
  const lastDigit = unit * 10 ** -(digits.split('.')[1]?.length ?? 0)
  // Percentages are truncated, all other values are rounded.
  const error = lastDigit * (text.endsWith('%') ? 1 : 0.5)
  return Math.abs(Number(digits.replaceAll(',', '')) * unit - value) <= error + 1e-9
}

/** Every other seed uses a right-to-left page. */
const isMirrored = () => document.documentElement.dir === 'rtl'

/** Returns the shares of the slices in reading direction, starting at the top. */
function readShares(): number[] {
  const whole = 2 * Math.PI
  const slices = shapesIn('pie', 'path').map(path => {
    const [x1, y1, , , , , , x2, y2, cx, cy] = numbersOf(path, 'd') as number[]
    const [from, to] = [Math.atan2(cy! - y1!, x1! - cx!), Math.atan2(cy! - y2!, x2! - cx!)]
    // The outline of a full circle has no corners.
    if (cy === undefined) return { start: 0, share: 100 }
    return {
      start: (whole / 4 - to + whole + 1e-6) % whole,
      share: (((to - from + whole) % whole) / whole) * 100,
    }
  })
  const shares = slices.sort((one, other) => one.start - other.start).map(({ share }) => share)
  return isMirrored() ? shares.reverse() : shares
}

/** The small offset keeps shares away from the limits where rounding changes. */
const round = (shares: readonly number[]) => shares.map(share => (share + 0.00123).toFixed(2)).join(' ')

let observer: MutationObserver | undefined
afterEach(() => {
  observer?.disconnect()
  document.documentElement.dir = ''
})

test.for(SEEDS)('drawings match the model while rows are added, removed and changed: %i', async seed => {
  document.documentElement.dir = seed % 2 ? 'ltr' : 'rtl'
  const random = createRandom(seed)
  let last = 0
  const amounts = [() => random(10), () => random(100) / 8, () => 5 + random(30), () => 0.1 + random(3) / 5]
  const createSale = (): Sale => {
    const id = `r${++last}`
    return { id, region: `Region ${random(3)}`, quarter: '', total: amounts[random(4)]!() }
  }
  const level = { value: 5, min: 0, max: 10 }
  const { container, shop } = await showSales(
    `<krom:pieChart id="pie" var="row" value="#{shop.sales.collectionModel}"
        inlineStyle="width: 500px; height: 400px">
      <zov:facet name="dataStamp"><krom:pieDataItem label="#{row.region}" value="#{row.total}"/></zov:facet>
      <krom:legend position="none"/>
    </krom:pieChart>
    <krom:sparkChart id="spark" type="bar" var="row" value="#{shop.sales.collectionModel}"
        inlineStyle="width: 200px; height: 100px">
      <zov:facet name="dataStamp"><krom:sparkDataItem value="#{row.total}"/></zov:facet>
    </krom:sparkChart>
    <krom:statusMeterGauge id="meter" value="#{shop.level.value}" minValue="#{shop.level.min}"
      maxValue="#{shop.level.max}" labelDisplay="on" readOnly="false" inlineStyle="width: 150px; height: 30px"/>
    <krom:dialGauge id="dial" value="#{shop.level.value}" minValue="#{shop.level.min}"
      maxValue="#{shop.level.max}" labelDisplay="on" inlineStyle="width: 150px; height: 150px"/>
    <krom:ledGauge id="lamp" value="#{shop.level.value}" minValue="#{shop.level.min}"
      maxValue="#{shop.level.max}" labelDisplay="on" inlineStyle="width: 40px; height: 40px">
      <krom:threshold maxValue="50" color="rgb(0,0,50)"/>
      <krom:threshold color="rgb(0,0,255)"/>
      <krom:threshold maxValue="5" color="rgb(0,0,5)"/>
    </krom:ledGauge>`,
    [1, 2, 3, 4].map(createSale),
    { level },
  )
  const { rows } = shop.sales as { rows: Sale[] }
  const findShares = () => {
    const totals = rows.map(({ total }) => total).filter(total => total > 0)
    const sum = totals.reduce((one, other) => one + other, 0)
    return totals.map(total => (100 * total) / sum)
  }

  const checkRows = () => {
    const shares = findShares()
    expect(round(readShares())).toBe(round(shares))
    const labels = textsIn('pie')
    expect(labels.filter(text => !shares.some(share => says(text, share)))).toEqual([])
    expect(labels.length).toBeGreaterThan(0)
    const heights = shapesIn('spark', 'polygon').map(bar => {
      const ys = numbersOf(bar, 'points').filter((_, at) => at % 2)
      return bar.getAttribute('fill-opacity') === '0.001' ? 0 : Math.max(...ys) - Math.min(...ys)
    })
    const [highest, largest] = [Math.max(...heights), Math.max(...rows.map(({ total }) => total))]
    expect(heights).toHaveLength(rows.length)
    for (const [at, { total }] of rows.entries()) {
      // A bar of less than a pixel is invisible.
      expect(Math.abs(heights[at]! - (highest * total) / largest)).toBeLessThanOrEqual(1)
    }
  }
  const checkGauges = () => {
    const { value, min, max } = level
    const ratio = Math.min(Math.max((value - min) / (max - min), 0), 1)
    for (const id of ['meter', 'dial', 'lamp']) {
      expect(
        textsIn(id).filter(text => !says(text, value)),
        `${id} for ${JSON.stringify(level)}`,
      ).toEqual([])
    }
    expect(textsIn('meter')).toHaveLength(1)
    const bars = shapesIn('meter', 'g > rect')
    // The area that can be pressed.
    const space = bars.at(-1)!
    const zero = Math.min(Math.max(-min / (max - min), 0), 1)
    const shown = bars.length > 1 && bars[0]!.getAttribute('visibility') !== 'hidden' ? widthOf(bars[0]) : 0
    expect(shown / widthOf(space)).toBeCloseTo(Math.abs(ratio - zero), 2)
    const [cos, sin] = numbersOf(shapesIn('dial', 'g > g > g > g > g')[0], 'transform')
    const turn = ((isMirrored() ? -1 : 1) * Math.atan2(sin!, cos!) * 180) / Math.PI
    expect((turn + 220.5 - 90 + 360) % 360).toBeCloseTo(ratio * 261.1, 1)
    const limit = [5, 50, 255].find(limit => value <= limit) ?? 255
    expect(shapesIn('lamp', 'circle')[0]!.getAttribute('fill')).toBe(`rgb(0,0,${limit})`)
  }
  await vi.waitFor(checkRows)
  await vi.waitFor(checkGauges)

  /** All states that the model has had. A pie that mixes old and new values shows none of them. */
  const states = new Set([round(findShares())])
  const seen = new Set<string>()
  observer = new MutationObserver(() => seen.add(round(readShares())))
  observer.observe(document.querySelector('#pie svg')!, { childList: true, subtree: true })
  container.lag = () => random(3) * 8
  container.isTerse = seed % 3 === 0
  const ranges = [
    [0, 10],
    [0, 100],
    [-50, 50],
    [97, 105],
    [0, 1e6],
    [-2e6, -1e6],
  ] as const
  const changes: (() => unknown)[] = [
    () => rows.splice(random(rows.length), 0, createSale()),
    () => rows.length > 3 && rows.splice(random(rows.length), 1),
    () => (rows[random(rows.length)]!.total = amounts[random(4)]!()),
    () => (rows[0]!.total = null as never),
    () => {
      const [min, max] = ranges[random(ranges.length)]!
      Object.assign(level, { min, max, value: min + ((max - min) * (random(130) - 10)) / 97 })
    },
  ]
  for (let step = 0; step < STEPS; step++) {
    container.change(changes[random(changes.length)]!)
    states.add(round(findShares()))
    if (random(2)) await new Promise(resolve => setTimeout(resolve, random(30)))
    if (random(6) === 0) {
      await vi.waitFor(checkRows)
      await vi.waitFor(checkGauges)
    }
  }
  await vi.waitFor(checkRows)
  await vi.waitFor(checkGauges)
  expect([...seen].filter(shares => !states.has(shares))).toEqual([])
})
