import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Collection as CollectionClass, Container } from '../src/container/index.ts'
import { flow, openFeature, read, view } from './feature.ts'
import { createFinger, middleOf } from './finger.ts'
import { press, test } from './harness.ts'

declare const Collection: typeof CollectionClass
declare const container: { standIn: Container }

const staff = () => ({
  beans: {
    staff: {
      list: new Collection(
        Array.from({ length: 100 }, (_, at) => ({
          id: at,
          name: `Person ${at}`,
          team: `Team ${Math.floor(at / 30)}`,
        })),
        { key: 'id', rangeSize: 10 },
      ),
      moves: [] as unknown[],
      move(event: { rowKeyMoved: unknown; rowKeyInsertedBefore: unknown }) {
        this.moves.push([event.rowKeyMoved, event.rowKeyInsertedBefore])
        const { list } = this
        const [moved] = list.rows.splice(list.indexOf(event.rowKeyMoved), 1)
        list.rows.splice(list.indexOf(event.rowKeyInsertedBefore), 0, moved!)
      },
    },
  },
})

const page = (attributes: string) =>
  view(`
    <zov:panelPage>
      <zov:listView var="row" value="#{staff.list.collectionModel}" ${attributes}>
        <zov:listItem action="person"><zov:outputText value="#{row.name}"/></zov:listItem>
      </zov:listView>
    </zov:panelPage>`)

const names = (phone: Page) => phone.locator('.zov-listItem:not(.zov-listItem-moreRows)').allTextContents()

test('a list loads more rows, even after a failed request, and is restored when the user returns', async ({
  phone,
}) => {
  await openFeature(phone, {
    files: {
      'pages/staff.xml': page('fetchSize="10" dividerAttribute="team" showDividerCount="true"'),
      'pages/person.xml': view('<zov:commandButton text="Back" action="__back"/>'),
      'tavoc-mobile-config.xml': `
        <tavoc-mobile-config>
          <view id="staff"><page>/pages/staff.xml</page></view>
          <view id="person"><page>/pages/person.xml</page></view>
          <control-flow-rule>
            <from-activity-id>staff</from-activity-id>
            <control-flow-case>
              <from-outcome>person</from-outcome><to-activity-id>person</to-activity-id>
            </control-flow-case>
          </control-flow-rule>
        </tavoc-mobile-config>`,
    },
    application: staff,
  })
  const more = phone.locator('.zov-listItem-moreRows')
  const expected = (count: number) => Array.from({ length: count }, (_, at) => `Person ${at}`)
  for (const count of [20, 30]) {
    await more.tap()
    await expect.poll(() => names(phone)).toEqual(expected(count))
  }

  await phone.evaluate(() => container.standIn.failNext('fetchSetRelativeTo'))
  await more.tap()
  await phone.getByRole('button', { name: 'OK' }).tap()
  expect(await names(phone)).toEqual(expected(30))
  for (const count of [40, 50, 60, 70]) {
    await more.tap()
    await expect.poll(() => names(phone)).toEqual(expected(count))
  }
  const counts = () => phone.locator('.zov-listView-dividerCounter').allTextContents()
  expect(await counts()).toEqual(['30', '30', '10'])

  const place = () => phone.locator('.zov-panelPage-content').evaluate(element => element.scrollTop)
  await phone.getByText('Person 45').scrollIntoViewIfNeeded()
  const before = await place()
  expect(before).toBeGreaterThan(0)
  await phone.getByText('Person 45').tap()
  await phone.getByText('Back').waitFor()
  await phone.waitForFunction('!zov.transitioning')
  await phone.getByText('Back').tap()
  await expect.poll(() => names(phone)).toEqual(expected(70))
  expect(await counts()).toEqual(['30', '30', '10'])
  expect(await place()).toBe(before)
})

test.for([
  ['in the view', '.zov-view', (list: string) => list],
  ['in a group', '.zov-view', (list: string) => `<zov:panelGroupLayout>${list}</zov:panelGroupLayout>`],
  ['in a panel page', '.zov-panelPage-content', (list: string) => `<zov:panelPage>${list}</zov:panelPage>`],
] as const)(
  'returning to a list %s restores its position, even if its rows arrive after the page',
  async ([_place, scroller, frame], { phone }) => {
    const list = `
    <zov:listView var="row" value="#{bindings.staff.collectionModel}">
      <zov:listItem action="person"><zov:outputText value="Person #{row.id}"/></zov:listItem>
    </zov:listView>`
    await openFeature(phone, {
      files: {
        'pages/staff.xml': view(frame(list)),
        'pages/person.xml': view('<zov:commandButton text="Back" action="__back"/>'),
        'tavoc-mobile-config.xml': flow('staff', 'person'),
      },
      application: () => ({
        bindings: {
          'pages/staff.xml': {
            staff: new Collection(
              Array.from({ length: 100 }, (_, id) => ({ id })),
              { key: 'id' },
            ),
          },
        },
      }),
    })
    const place = () => phone.locator(scroller).evaluate(element => element.scrollTop)
    await phone.getByText('Person 20').scrollIntoViewIfNeeded()
    const before = await place()
    expect(before).toBeGreaterThan(0)
    await phone.getByText('Person 20').tap()
    await press(phone, 'Back')
    await phone.getByText('Person 20').waitFor()
    await expect.poll(place).toBe(before)
  },
)

for (const [attributes, scroller, edge] of [
  ['inlineStyle="height: 400px"', '.zov-listView', 395],
  ['', '.zov-panelPage-content', 840],
] as const) {
  test(`rows are moved by their handles, and ${scroller} scrolls while one is held at its edge`, async ({
    phone,
  }) => {
    await openFeature(phone, {
      files: {
        'pages/staff.xml': page(`${attributes} editMode="true" moveListener="#{staff.move}" maxRows="40"`),
      },
      application: staff,
    })
    const finger = await createFinger(phone)
    const rows = phone.locator('.zov-listItem')
    const drag = async (row: number, to: number) => {
      const { x, y } = await middleOf(rows.nth(row).locator('.zov-listItem-handle'))
      await finger.press({ x, y })
      for (const part of [0.2, 0.6, 1]) await finger.move({ x, y: y + (to - y) * part })
    }
    await rows.nth(39).waitFor({ state: 'attached' })
    const second = (await rows.nth(1).boundingBox())!
    await drag(2, second.y + 10)
    await finger.lift()
    expect((await names(phone)).slice(0, 4)).toEqual(['Person 0', 'Person 2', 'Person 1', 'Person 3'])

    await drag(0, edge)
    await expect
      .poll(() => phone.locator(scroller).evaluate(element => element.scrollTop), { timeout: 10_000 })
      .toBeGreaterThan(20)
    await finger.lift()
    const order = await names(phone)
    const follower = order[order.indexOf('Person 0') + 1]!.slice('Person '.length)
    await expect
      .poll(() => read(phone, '#{staff.moves}'))
      .toEqual([
        ['2', '1'],
        ['0', follower],
      ])
    expect(await phone.locator('.move, .zov-listItem-drop-spacer').count()).toBe(0)
  })
}

test('a list scrolls faster the closer a held row is to its edge, whether or not the finger trembles', async ({
  phone,
}) => {
  await openFeature(phone, {
    files: { 'pages/staff.xml': page('inlineStyle="height: 400px" editMode="true" maxRows="200"') },
    application: staff,
  })
  const list = phone.locator('.zov-listView')
  const row = phone.locator('.zov-listItem').first()
  await row.waitFor()
  const finger = await createFinger(phone)
  const { x, y } = await middleOf(row.locator('.zov-listItem-handle'))
  const { height } = (await row.boundingBox())!
  const bottom = await list.evaluate(element => element.getBoundingClientRect().bottom)
  /** Returns the speed of scrolling, in pixels per second. */
  const measure = async (distance: number, tremble = 0) => {
    const held = { x, y: bottom - height / 2 - distance }
    await finger.move(held)
    const place = () => list.evaluate(element => [element.scrollTop, performance.now()] as const)
    const [from, since] = await place()
    for (let step = 0; step < 20; step++) {
      await phone.waitForTimeout(20)
      if (tremble) await finger.move({ x, y: held.y + (step % 2) * tremble })
    }
    const [to, until] = await place()
    return ((to - from) / (until - since)) * 1000
  }
  await finger.press({ x, y })
  await finger.move({ x, y: y + 50 })
  const [far, trembling, near] = [await measure(25), await measure(25, 1), await measure(2)]
  await finger.lift()
  expect(far).toBeGreaterThan(100)
  expect(trembling / far).toBeGreaterThan(0.7)
  expect(trembling / far).toBeLessThan(1.4)
  expect(near / far).toBeGreaterThan(1.5)
})

test.for([
  ['a collection', '#{tasks.rows.collectionModel}'],
  ['a plain list', '#{tasks.rows.rows}'],
])('quick ticks reach the right rows while %s is being sorted', async ([, rows], { phone }) => {
  await openFeature(phone, {
    files: {
      'pages/tasks.xml': view(`
        <zov:listView var="task" value="${rows}">
          <zov:listItem>
            <zov:selectBooleanCheckbox text="#{task.id}" value="#{task.done}" valueChangeListener="#{tasks.sort}"/>
          </zov:listItem>
        </zov:listView>`),
    },
    application: () => {
      const ids = ['a', 'b', 'c', 'd', 'e', 'f']
      const tasks = {
        rows: new Collection(
          ids.map(id => ({ id, done: false })),
          { key: 'id' },
        ),
        sort() {
          this.rows.rows = this.rows.rows.toSorted((one, other) => Number(one.done) - Number(other.done))
        },
      }
      return { beans: { tasks } }
    },
  })
  await phone.getByRole('checkbox').first().waitFor()
  await phone.evaluate(() => {
    container.standIn.delay = 150
    // On a slow machine, the list may have been sorted again before the finger touches it.
    const pressed = new Set<string>()
    Object.assign(window, { pressed })
    window.addEventListener('touchstart', ({ target }) => {
      const id = (target as Element).closest('.zov-listItem')!.textContent!
      if (!pressed.delete(id)) pressed.add(id)
    })
  })
  const finger = await createFinger(phone)
  for (const id of ['a', 'b', 'c', 'd', 'e']) {
    await finger.press(await middleOf(phone.getByRole('checkbox', { name: id })))
    await phone.waitForTimeout(50)
    await finger.lift()
  }
  const findWrong = () =>
    phone.evaluate(() => {
      const tasks = container.standIn.read('#{tasks.rows}') as CollectionClass<{ id: string; done: boolean }>
      const pressed: Set<string> = (window as any).pressed
      return tasks.rows.flatMap(({ id, done }) => (done === pressed.has(id) ? [] : id))
    })
  expect(await phone.evaluate(() => (window as any).pressed.size)).toBeGreaterThan(0)
  await expect.poll(findWrong, { timeout: 10_000 }).toEqual([])
})
