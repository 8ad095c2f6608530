import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Collection as CollectionClass, Container } from '../src/container/index.ts'
import { flow, openFeature, read, view } from './feature.ts'
import { test } from './harness.ts'
import { createRandom } from './random.ts'

declare const Collection: typeof CollectionClass
declare const container: { standIn: Container }
declare const tavo: any
/** The names of the rows whose buttons the user has touched. */
declare const touched: unknown[]

const ROUNDS = 50

/** Values that are read again whenever the page is shown, or whenever the model points to another detail. */
const READ_ANEW =
  '<zov:outputText styleClass="shown" value="#{bindings.hint.text}, #{o.details[o.detail].text}"/>'

const row = (name: string) => `
  <zov:inputText id="note" value="#{${name}.note}"/>
  <zov:outputText styleClass="shown" value="#{${name}.note}, #{${name}.count}"/>`

const ORDER = view(`
  <zov:inputText id="name" value="#{o.name}"/>
  <zov:inputText id="amount" value="#{o.amount}"/>
  <zov:selectBooleanCheckbox id="gift" value="#{o.isGift}"/>
  <zov:outputText styleClass="shown" value="#{o.name}, #{o.amount}, #{o.total}, #{o.isGift}"/>
  ${READ_ANEW}
  <zov:commandButton id="save" text="Save" actionListener="#{o.save}"/>
  <zov:commandButton id="next" text="Next" action="thanks"/>
  <zov:listView var="line" value="#{o.lines}"><zov:listItem>${row('line')}</zov:listItem></zov:listView>
  <zov:listView var="thing" value="#{o.things.collectionModel}"><zov:listItem>
    ${row('thing')}
    <zov:commandButton styleClass="pick" text="#{thing.id}" actionListener="#{o.pick}">
      <zov:setPropertyListener from="#{thing.id}" to="#{o.picked}"/>
    </zov:commandButton>
  </zov:listItem></zov:listView>`)

const THANKS = view(`
  <zov:inputText id="name" value="#{o.name}"/>
  <zov:outputText styleClass="shown" value="#{o.name}, #{o.amount}, #{o.total}, #{o.isGift}"/>
  ${READ_ANEW}
  <zov:commandButton id="back" text="Back" action="__back"/>`)

function application() {
  /** All values that setters have ever received. */
  const stored = new Set<unknown>()
  class Row {
    count = 1
    #note: unknown
    readonly id: string
    constructor(id: string) {
      this.id = id
      this.#note = `note ${id}`
    }
    get note() {
      return this.#note
    }
    set note(note) {
      stored.add(note)
      this.#note = note
    }
  }
  class Order {
    isGift = false
    price = 10
    detail = 'a'
    details = { a: { text: 'A' }, b: { text: 'B' }, c: { text: null } }
    lines = ['a', 'b', 'c'].map(id => new Row(id))
    things = new Collection(
      ['k', 'l', 'm'].map(id => new Row(id)),
      { key: 'id', rangeSize: 2 },
    )
    saved = ''
    picked = ''
    picks: string[] = []
    #last = 0
    #amount = 1
    #name: unknown = 'Ann'
    get name() {
      return this.#name
    }
    set name(name) {
      stored.add(name)
      this.#name = name
    }
    get amount() {
      return this.#amount
    }
    set amount(amount) {
      if (!(Number(amount) <= 10)) throw new Error('At most 10.')
      stored.add(amount)
      this.#amount = Number(amount)
    }
    get total() {
      return this.#amount * this.price
    }
    /** Texts that were on the page when the order was saved, but had never reached the model. */
    missed: string[] = []
    save() {
      const seen = Array.from(
        document.querySelectorAll<HTMLInputElement>('.current input'),
        input => input.value,
      )
      this.missed.push(
        ...seen.filter(text => text === '19' || (text.startsWith('typed') && !stored.has(text))),
      )
      this.saved = [this.name, this.amount, this.isGift].join()
    }
    pick = () => this.picks.push(this.picked)
    wasStored = (text: unknown) => stored.has(text)
    makeRow = () => new Row(String(this.#last++))
  }
  const hintsOf = (page: string) => ({ hint: { text: `hint of ${page}` } })
  return {
    beans: { o: new Order() },
    bindings: { '/pages/order.xml': hintsOf('order'), '/pages/thanks.xml': hintsOf('thanks') },
  }
}

/** Creates random numbers that are the same for the same seed, so that a failed round can be repeated. */
function createDice(seed: number) {
  const roll = createRandom(seed)
  return { roll, pick: <T>(list: readonly T[]): T => list[roll(list.length)]! }
}
type Dice = ReturnType<typeof createDice>

/** Returns what the page shows and its cache holds, and what both should be according to the model. */
const compare = (page: Page) =>
  page.evaluate(() => {
    const order = container.standIn.read('#{o}') as any
    const view = document.querySelector('.zov-view-container.current')!
    const isOrder = view.querySelector('#save') !== null
    const rows = isOrder ? [...order.lines, ...order.things.rows] : []
    const read = (selector: string, readOne: (element: any) => unknown) =>
      Array.from(view.querySelectorAll(selector), readOne)
    const values = [order.name, order.amount, order.total, order.isGift]
    return {
      is: {
        texts: read('.shown', element => element.textContent),
        fields: read('input', input => input.value),
        ticks: read('[role=checkbox]', box => box.ariaChecked),
        cache: ['name', 'amount', 'total', 'isGift'].map(name => tavo.qv.el.getLocalValue(`#{o.${name}}`)),
      },
      shouldBe: {
        texts: [
          values.join(', '),
          `hint of ${isOrder ? 'order' : 'thanks'}, ${order.details[order.detail].text ?? ''}`,
          ...rows.map(({ note, count }: any) => `${note}, ${count}`),
        ],
        fields: [
          order.name,
          ...(isOrder ? [String(order.amount)] : []),
          ...rows.map(({ note }: any) => note),
        ],
        ticks: isOrder ? [String(order.isGift)] : [],
        cache: values,
      },
    }
  })

/** The number of texts typed so far. It makes each text unique. */
let texts = 0

/** The steps of a round: the user does something, the model changes, or the connection between them gets worse. */
const STEPS: Record<string, (page: Page, dice: Dice) => Promise<unknown>> = {
  async type(page, { roll, pick }) {
    await tap(page, 'input', roll(8))
    const field = await page.evaluate(() => {
      const input = document.activeElement
      if (!(input instanceof HTMLInputElement)) return null
      input.select()
      return input.closest('.field')!.id
    })
    if (field)
      await page.keyboard.insertText(field === 'amount' ? pick(['2', '7', '19']) : `typed ${++texts}`)
  },
  leave: page => page.evaluate(() => (document.activeElement as HTMLElement).blur()),
  tick: page => tap(page, '#gift [role=checkbox]'),
  save: page => tap(page, '#save'),
  pick: (page, { roll }) => tap(page, '.pick', roll(4)),
  move: page => tap(page, '#next, #back'),
  change: (page, { roll }) =>
    page.evaluate(name => container.standIn.write('#{o.name}', name), `told ${roll(100)}`),
  point: (page, { pick }) =>
    page.evaluate(detail => container.standIn.write('#{o.detail}', detail), pick(['a', 'b', 'c'])),
  reprice: (page, { roll }) =>
    page.evaluate(price => container.standIn.write('#{o.price}', price), roll(100)),
  rows: (page, { roll, pick }) =>
    page.evaluate(
      ([list, kind, at, count]) =>
        container.standIn.change(() => {
          const order = container.standIn.read('#{o}') as any
          const rows = list ? [...order.lines] : [...order.things.rows]
          if (kind === 'add') rows.splice(at, 0, order.makeRow())
          if (kind === 'remove' && rows.length > 1) rows.splice(at % rows.length, 1)
          if (kind === 'turn') rows.reverse()
          if (kind === 'count') rows[at % rows.length].count = count
          if (list) order.lines = rows
          else order.things.rows = rows
        }),
      [roll(2), pick(['add', 'remove', 'turn', 'count']), roll(5), roll(100)] as const,
    ),
  fail: (page, { pick }) =>
    page.evaluate(
      method => container.standIn.failNext(method),
      pick(['getValue', 'setValue', 'evaluateMethodExpression', 'fetchSetRelativeTo']),
    ),
  slow: (page, { roll }) =>
    page.evaluate(
      ([delay, most]) => {
        container.standIn.delay = delay
        container.standIn.lag = () => Math.random() * most
      },
      [roll(30), roll(60)] as const,
    ),
  lose: (page, { pick }) =>
    page.evaluate(
      method => container.standIn.loseNext(method),
      pick(['getValue', 'setValue', 'setValue', 'evaluateMethodExpression']),
    ),
  /** No request is answered for a minute, and the user continues. */
  async silence(page, dice) {
    await page.evaluate(() => (container.standIn.lag = () => 60_000))
    for (const step of ['type', dice.pick(['save', 'move', 'tick', 'leave'])]) await STEPS[step]!(page, dice)
    await page.clock.runFor(12_000)
    await STEPS[dice.pick(['save', 'move', 'type'])]!(page, dice)
    await page.clock.runFor(48_000)
    await page.evaluate(() => (container.standIn.lag = () => 0))
  },
  turn(page) {
    const { width, height } = page.viewportSize()!
    return page.setViewportSize({ width: height, height: width })
  },
  terse: page => page.evaluate(() => (container.standIn.isTerse = !container.standIn.isTerse)),
  wait: (page, { roll }) => page.waitForTimeout(roll(60)),
}

/** Taps the place of an element, as a finger would. Something else may cover it. */
async function tap(page: Page, selector: string, which = 0): Promise<void> {
  const place = await page.evaluate(
    ([selector, which]) => {
      const elements = document.querySelectorAll(`.zov-view-container.current :is(${selector})`)
      const element = elements[which % elements.length]
      element?.scrollIntoView({ block: 'center' })
      const box = element?.getBoundingClientRect()
      return box && [box.x + box.width / 2, box.y + box.height / 2]
    },
    [selector, which] as const,
  )
  if (place) await page.touchscreen.tap(place[0]!, place[1]!)
}

test.for([1, 2, 3, 4])(
  'whatever happens, screen, cache and model agree in the end: play %d',
  { timeout: 120_000 },
  async (play, { phone, expectedErrors }) => {
    expectedErrors.push(/./)
    await phone.clock.install()
    await openFeature(phone, {
      files: {
        'pages/order.xml': ORDER,
        'pages/thanks.xml': THANKS,
        'tavoc-mobile-config.xml': flow('order', 'thanks'),
      },
      application,
    })
    await phone.locator('#save').waitFor()
    await phone.evaluate(
      isBatch => {
        tavo.qv.internal.zov._useBatchProcessing = isBatch
        const touched: unknown[] = []
        const note = ({ target }: Event) => {
          const button = (target as Element).closest('.pick')
          if (button) touched.push(button.textContent)
        }
        addEventListener('touchstart', note, true)
        Object.assign(globalThis, { touched })
      },
      play % 2 === 0,
    )
    for (let round = 0; round < ROUNDS; round++) {
      const dice = createDice(play * 1000 + round)
      const steps = Array.from({ length: 4 + dice.roll(10) }, () => dice.pick(Object.keys(STEPS)))
      const before = texts
      for (const step of steps) await STEPS[step]!(phone, dice)
      const wasTold = await settle(phone)
      // Only the last text has to be stored, since it may have replaced others. Rows may be removed with their texts.
      if (texts > before && !wasTold && !steps.includes('rows')) {
        const wasStored = () =>
          phone.evaluate(text => (container.standIn.read('#{o}') as any).wasStored(text), `typed ${texts}`)
        await expect.poll(wasStored, { message: `typed ${texts}, round ${round}: ${steps}` }).toBe(true)
      }
      expect(await read(phone, '#{o.missed}'), `round ${round}: ${steps}`).toEqual([])
      const picked = await phone.evaluate(() => [container.standIn.read('#{o.picks}'), touched] as const)
      expect(picked[1], `round ${round}: ${steps}`).toEqual(expect.arrayContaining(picked[0] as string[]))
      await expect
        .poll(() => compare(phone).then(({ is }) => is), {
          message: `round ${round}: ${steps}`,
        })
        .toEqual((await compare(phone)).shouldBe)
    }
  },
)

/**
 * Repairs the connection, corrects what the user is told about, and changes the model, so that the page hears from the
 * Java layer again. Resolves with whether the user was told about anything.
 */
async function settle(page: Page): Promise<boolean> {
  const rest = async () => {
    await page.evaluate(() => (document.activeElement as HTMLElement).blur())
    await page.waitForTimeout(100)
    // An unanswered request fails after half a minute, and then another one may begin.
    do await page.clock.runFor(31_000)
    while ((await page.locator('#zov-loading.hidden').count()) === 0)
  }
  await page.evaluate(() => container.standIn.mend())
  await rest()
  let wasTold = false
  const ok = page.locator('.zov-messages-btn')
  while (await ok.isVisible()) {
    wasTold = true
    await ok.tap()
    const wrong = page.locator('.zov-view-container.current .zov-failing input').first()
    while (await wrong.count()) {
      const text = await wrong.inputValue()
      await wrong.fill(text === '19' ? '3' : text)
    }
    await rest()
  }
  await page.evaluate(() =>
    container.standIn.change(() => (container.standIn.read('#{o}') as { price: number }).price++),
  )
  return wasTold
}
