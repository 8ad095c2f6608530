import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Collection as CollectionClass, Container } from '../src/container/index.ts'
import { flow, openFeature, read, view, waitUntilIdle } from './feature.ts'
import { createFinger } from './finger.ts'
import { test } from './harness.ts'

declare const Collection: typeof CollectionClass
declare const container: { standIn: Container }

const listener = '<zov:setPropertyListener from="#{person.name}" to="#{people.selected}"/>'
const list = `
  <zov:listView var="person" value="#{people.list.collectionModel}">
    <zov:listItem action="person">${listener}<zov:outputText value="#{person.name}"/></zov:listItem>
  </zov:listView>`
const buttons = `
  <zov:iterator var="person" value="#{people.list.collectionModel}">
    <zov:commandButton text="#{person.name}" action="person">${listener}</zov:commandButton>
  </zov:iterator>`

const createFiles = (people: string) => ({
  'pages/people.xml': view(`
    <zov:inputText label="Find" value="#{people.search}" valueChangeListener="#{people.note}"/>
    ${people}`),
  'pages/person.xml': view('<zov:outputText value="Hello #{people.selected}"/>'),
  'tavoc-mobile-config.xml': flow('people', 'person'),
})

/** A list that is filtered as soon as the user leaves the search field. */
const application = () => {
  const all = ['Ann', 'Ada', 'Bob'].map(name => ({ name }))
  const list = new Collection(all, { key: 'name' })
  const people = {
    list,
    selected: 'nobody',
    get search() {
      return ''
    },
    set search(text: string) {
      list.rows = all.filter(({ name }) => name.includes(text))
    },
    note() {},
  }
  return { beans: { people } }
}

/** Presses a finger on a text, and returns the function that lifts it. */
async function press(page: Page, text: string): Promise<() => Promise<unknown>> {
  const finger = await createFinger(page)
  const { x, y } = (await page.getByText(text).boundingBox())!
  await finger.press({ x: x + 5, y: y + 5 })
  return () => finger.lift()
}

test.for([
  ['a row of a list', list],
  ['a button of a row', buttons],
] as const)('%s works even if all rows are replaced under the finger', async ([, people], { phone }) => {
  await openFeature(phone, { files: createFiles(people), application })
  await phone.getByLabel('Find').fill('A')
  const lift = await press(phone, 'Ada')
  await phone.getByText('Bob').waitFor({ state: 'detached' })
  await lift()
  await phone.getByText('Hello Ada').waitFor()
})

test('a button that a field enables reacts to the next tap, even if that is quick', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/person.xml': view(`
        <zov:inputText label="Name" value="#{person.name}"/>
        <zov:commandButton text="Save" disabled="#{empty person.name}" actionListener="#{person.save}"/>`),
    },
    application: () => {
      const person = { name: '', isSaved: false, save: () => void (person.isSaved = true) }
      return { beans: { person } }
    },
  })
  await phone.getByLabel('Name').fill('Ann')
  const lift = await press(phone, 'Save')
  await phone.waitForTimeout(70)
  await lift()
  await expect.poll(() => read(phone, '#{person.isSaved}')).toBe(true)
})

test('tapping a row that is removed before the tap is processed does nothing', async ({ phone }) => {
  await openFeature(phone, { files: createFiles(list), application })
  await phone.getByLabel('Find').fill('A')
  await phone.evaluate(() => {
    container.standIn.delay = 300
  })
  const lift = await press(phone, 'Bob')
  // The list has changed in the model, but the page waits for the listener of the search.
  await phone.waitForFunction(() => container.standIn.requests.at(-1)?.method === 'evaluateMethodExpression')
  await lift()
  await phone.getByText('Bob').waitFor({ state: 'detached' })
  await waitUntilIdle(phone)
  expect(await phone.locator('.zov-view-container').innerText()).not.toContain('Hello')
  await phone.getByText('Ada').tap()
  await phone.getByText('Hello Ada').waitFor()
})

test('tapping a gauge in a row taps the row, even beside the bar', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/goals.xml': view(
        `<zov:listView var="row" value="#{goals.rows}">
          <zov:listItem actionListener="#{goals.open}">
            <krom:statusMeterGauge value="#{row}" minValue="0" maxValue="100" inlineStyle="width: 300px; height: 40px"/>
          </zov:listItem>
        </zov:listView>`,
        'xmlns:krom="urn:quorix:tavoqv:krom"',
      ),
    },
    application: () => {
      const goals = { rows: [20], opened: 0, open: () => void goals.opened++ }
      return { beans: { goals } }
    },
  })
  await phone.locator('.krom-statusMeterGauge svg path, .krom-statusMeterGauge svg rect').first().waitFor()
  for (const [x, count] of [
    [20, 1],
    [250, 2],
  ] as const) {
    await phone.locator('.krom-statusMeterGauge').tap({ position: { x, y: 20 } })
    await expect.poll(() => read(phone, '#{goals.opened}')).toBe(count)
    await phone.waitForTimeout(400)
  }
})

test('a row does not stay pressed if it shows something else after a tap on its switch', async ({
  phone,
}) => {
  await openFeature(phone, {
    files: {
      'pages/people.xml': view(`
        <zov:listView var="person" value="#{people.rows}"><zov:listItem>
          <zov:selectOneChoice value="a" rendered="#{!person.isHere}"><zov:selectItem label="Ill" value="a"/></zov:selectOneChoice>
          <zov:selectBooleanSwitch value="#{person.isHere}"/>
        </zov:listItem></zov:listView>`),
    },
    application: () => ({ beans: { people: { rows: [{ isHere: true }] } } }),
  })
  await phone.locator('.switch').tap()
  await phone.getByText('Ill').waitFor({ state: 'attached' })
  // Browsers show each element as pressed for a moment, however short the tap was.
  await phone.waitForTimeout(300)
  expect(await phone.locator(':active').count()).toBe(0)
})
