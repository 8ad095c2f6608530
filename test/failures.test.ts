import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Collection as CollectionClass, Container } from '../src/container/index.ts'
import { flow, openFeature, read, view, waitUntilIdle, write } from './feature.ts'
import { press, test } from './harness.ts'

declare const Collection: typeof CollectionClass
declare const container: { standIn: Container }
declare const tavo: any
declare const zov: any

test('a component that fails in any of its operations breaks nothing else', async ({
  phone,
  expectedErrors,
}) => {
  expectedErrors.push(/broken/)
  const operations = ['createChildrenNodes', 'create', 'init', 'postDisplay', 'preDestroy', 'destroy']
  const script = `
    const create = () => document.createElement('hr')
    const fail = () => { throw new Error('broken') }
    for (const name of ${JSON.stringify(operations)}) zov.registerRenderers('zov', { [name]: { create, [name]: fail } })`
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(`
        ${operations.map(name => `<zov:${name}/>`).join('')}
        <zov:commandButton text="Next" action="second"/>`),
      'pages/second.xml': view('<zov:outputText value="Thank you"/>'),
      'tavoc-mobile-config.xml': flow('first', 'second'),
      'fragile.js': script,
    },
    application: () => ({ includes: [{ file: 'fragile.js', type: 'JavaScript' as const }] }),
  })
  await phone.getByText('Next').tap()
  await phone.getByText('Thank you').waitFor()
  await waitUntilIdle(phone)
})

test('a value that the model refuses is in no log, and gone when the user returns', async ({ phone }) => {
  const lines: string[] = []
  phone.on('console', message => lines.push(message.text()))
  await openFeature(phone, {
    files: {
      'pages/first.xml': view('<zov:commandButton text="Next" action="second"/>'),
      'pages/second.xml': view(`
        <zov:inputText label="Code" value="#{door.code}"/>
        <zov:commandButton text="Back" action="__back"/>`),
      'tavoc-mobile-config.xml': flow('first', 'second'),
    },
    application: () => ({ beans: { door: { code: 'old' } } }),
  })
  await phone.getByText('Next').tap()
  await phone.evaluate('tavo.qv.log.Framework.init(tavo.qv.log.level.ALL)')
  await phone.evaluate('tavo.qv.log.Performance.init(tavo.qv.log.level.ALL)')
  await phone.getByLabel('Code').fill('secret')
  const leave = async () => {
    await phone.evaluate(() => container.standIn.failNext('setValue'))
    await phone.getByLabel('Code').blur()
  }
  await leave()
  await expect.poll(() => lines.join()).toContain('exception while setting #{door.code}')
  await phone.getByText('OK').tap()
  await leave()
  await press(phone, 'Back')
  await press(phone, 'Next')
  expect(await phone.getByLabel('Code').inputValue()).toBe('old')
  expect(lines.join()).not.toContain('secret')
})

test('a command that fails neither navigates nor opens or closes popups', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(`
        <zov:commandButton text="Open"><zov:showPopupBehavior popupId="form"/></zov:commandButton>
        <zov:listView var="row" value="#{order.lines}">
          <zov:listItem action="second" actionListener="#{order.save}">
            <zov:showPopupBehavior popupId="saved"/>
            <zov:outputText value="#{row}"/>
          </zov:listItem>
        </zov:listView>
        <zov:popup id="form">
          <zov:commandButton text="Save" action="second">
            <zov:closePopupBehavior/>
            <zov:actionListener binding="#{order.save}"/>
          </zov:commandButton>
        </zov:popup>
        <zov:popup id="saved"><zov:outputText value="Saved"/></zov:popup>`),
      'pages/second.xml': view('<zov:outputText value="Thank you"/>'),
      'tavoc-mobile-config.xml': flow('first', 'second'),
    },
    application: () => {
      let isOpen = false
      const save = () => {
        if (!isOpen) throw new Error('We are closed.')
      }
      return { beans: { order: { lines: ['Bread'], save, open: () => (isOpen = true) } } }
    },
  })
  const fail = async (command: string) => {
    await phone.getByText(command, { exact: true }).tap()
    await phone.getByText('We are closed.').waitFor()
    await waitUntilIdle(phone)
    await phone.getByText('OK').tap()
  }
  await fail('Bread')
  expect(await phone.getByText('Saved').count()).toBe(0)
  await phone.getByText('Open').tap()
  await fail('Save')
  await phone.evaluate(() => container.standIn.read('#{order.open()}'))
  await phone.getByText('Save', { exact: true }).tap()
  await phone.getByText('Thank you').waitFor()
})

const SHOP = {
  files: {
    'pages/first.xml': view(`
      <zov:inputText label="Name" value="#{shop.name}"/>
      <zov:selectBooleanCheckbox id="gift" label="Gift" value="#{shop.isGift}"/>
      <zov:commandButton id="save" text="Save" actionListener="#{shop.save}"/>
      <zov:validationGroup id="group"/>
      <zov:commandButton text="Judge" action="second">
        <zov:validationBehavior group="group"/>
      </zov:commandButton>
      <zov:commandButton text="Next" action="second"/>
      <zov:commandButton text="Ask"><zov:showPopupBehavior popupId="popup"/></zov:commandButton>
      <zov:popup id="popup">
        <zov:inputText label="Reason" value="#{shop.reason}"/>
        <zov:commandButton text="Cancel"><zov:closePopupBehavior/></zov:commandButton>
      </zov:popup>`),
    'pages/second.xml': view(`
      <zov:outputText value="Thanks, #{shop.name}"/>
      <zov:inputText label="Address" value="#{shop.address}"/>
      <zov:commandButton text="Back" action="__back"/>`),
    'tavoc-mobile-config.xml': flow('first', 'second'),
  },
  application: () => {
    const saved: unknown[] = []
    const shop = { name: 'Ann', isGift: false, reason: '', address: '', saved, save: () => {} }
    shop.save = () => saved.push([shop.name, shop.isGift])
    return { beans: { shop } }
  },
}

const isOpen = (phone: Page) => phone.getByRole('button', { name: 'OK' }).isVisible()

test('no command runs until a value that was lost on the way has reached the model', async ({ phone }) => {
  const button = (name: string) => phone.getByRole('button', { name, exact: true })
  const lose = async () => {
    await phone.evaluate(() => {
      container.standIn.delay = 50
      container.standIn.failNext('setValue', new Error('No connection.'))
    })
  }
  const learn = async () => {
    await phone.getByText('No connection.').waitFor()
    await waitUntilIdle(phone)
    expect(await phone.locator('.zov-messages-item').count()).toBe(1)
    await button('OK').tap()
  }
  await openFeature(phone, SHOP)
  for (const [command, name, arrived] of [
    ['Save', 'Bob', async () => expect.poll(() => read(phone, '#{shop.saved}')).toEqual([['Bob', false]])],
    ['Next', 'Cem', () => phone.getByText('Thanks, Cem').waitFor()],
    ['Judge', 'Dan', () => phone.getByText('Thanks, Dan').waitFor()],
  ] as const) {
    await phone.getByLabel('Name').fill(name)
    await lose()
    await button(command).tap()
    await learn()
    // A failed retry keeps the text, too.
    await lose()
    await button(command).tap()
    await learn()
    expect(await phone.getByLabel('Name').inputValue()).toBe(name)
    await button(command).tap()
    await arrived()
    if (command === 'Save') continue
    // Going back is always allowed.
    await phone.getByLabel('Address').fill('Here')
    await lose()
    await button('Back').tap()
    await learn()
    await button('Next').waitFor()
  }

  // The tick is reverted, and the button pressed right after it does not act.
  await lose()
  await phone.evaluate(() => {
    for (const id of ['gift::box', 'save']) document.getElementById(id)!.click()
  })
  await learn()
  expect(await phone.getByLabel('Gift').isChecked()).toBe(false)
  expect(await read(phone, '#{shop.saved}')).toHaveLength(1)

  await button('Ask').tap()
  await phone.getByLabel('Reason').fill('None')
  await lose()
  await button('Cancel').tap()
  await learn()
  await phone.getByLabel('Reason').waitFor({ state: 'detached' })
  await button('Save').tap()
  await expect.poll(() => read(phone, '#{shop.saved}')).toHaveLength(2)
})

test('without a connection, the page stays covered until a single message appears, and nothing follows', async ({
  phone,
}) => {
  await phone.clock.install()
  await openFeature(phone, SHOP, '&lang=de')
  const passTimeUntil = async (isSo: () => Promise<boolean>) => {
    let seconds = 0
    for (; !(await isSo()); seconds++) await phone.clock.runFor(1000)
    return seconds
  }
  await passTimeUntil(() => phone.getByText('Next').isVisible())
  await passTimeUntil(() => phone.locator('#zov-loading.hidden').count().then(Boolean))
  await phone.getByLabel('Name').fill('Bob')
  await phone.evaluate(() => {
    const { vmchannel } = (globalThis as any).container.internal.device.integration
    vmchannel.invoke = () => {}
  })
  await phone.getByText('Save').tap()
  await phone.clock.runFor(12_000)
  expect(await phone.locator('#zov-loading.showing').count()).toBe(1)
  // The cover stops a finger, and the running command stops a key.
  const { x, y } = (await phone.getByText('Next').boundingBox())!
  await phone.touchscreen.tap(x + 5, y + 5)
  await phone.getByRole('button', { name: 'Next' }).press('Enter')
  expect(await passTimeUntil(() => isOpen(phone))).toBeLessThan(20)
  await phone.clock.runFor(100_000)
  expect(await phone.locator('#zov-loading.hidden').count()).toBe(1)
  const texts = await phone.locator('.zov-messages-text').allTextContents()
  expect(texts).toEqual(['Die Anforderung wurde nicht beantwortet. Versuchen Sie es erneut.'])
  await phone.getByText('OK').tap()
  expect(await phone.getByLabel('Name').inputValue()).toBe('Bob')
})

test('a request that is never answered does not block the user for good', async ({ phone }) => {
  await phone.clock.install()
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(`
        <zov:inputText label="Name" value="#{person.name}"/>
        <zov:commandButton text="Next" action="second"/>`),
      'pages/second.xml': view('<zov:outputText value="Hello #{person.name}."/>'),
      'tavoc-mobile-config.xml': flow('first', 'second'),
    },
    application: () => {
      queueMicrotask(() => {
        ;(globalThis as any).tavoqv.getZovIncludeList = () => {}
      })
      return { beans: { person: { name: 'Ada' } } }
    },
  })
  const passTimeUntil = (text: string) =>
    expect
      .poll(
        async () => {
          await phone.clock.runFor(10_000)
          return phone.innerText('body')
        },
        { timeout: 20_000 },
      )
      .toContain(text)
  await passTimeUntil('Next')
  await phone.evaluate(() => container.standIn.loseNext('setValue'))
  await phone.getByLabel('Name').fill('Grace')
  await phone.getByLabel('Name').blur()
  await passTimeUntil('The request was not answered.')
  await phone.getByText('OK').tap()
  await phone.getByText('Next').tap()
  await phone.getByText('Hello Grace.').waitFor()
})

test('a missing file is requested only once, and never counts as loaded', async ({
  phone,
  expectedErrors,
}) => {
  expectedErrors.push(/404/)
  const asked: string[] = []
  phone.on('request', request => asked.push(request.url()))
  await openFeature(phone, {
    files: { 'pages/first.xml': view('<zov:outputText value="Hello"/>') },
    application: () => ({ includes: [{ file: 'missing.js', type: 'JavaScript' as const }] }),
  })
  await phone.getByText('Hello').waitFor()
  const states = await phone.evaluate(async () => {
    const folder = 'test-feature/public_html'
    await zov.includeCss(`${folder}/missing.css`).then(null, () => {})
    return [zov.includeJs(`${folder}/missing.js`).state(), zov.includeCss(`${folder}/missing.css`).state()]
  })
  expect(states).toEqual(['rejected', 'rejected'])
  expect(asked.filter(url => url.includes('missing'))).toHaveLength(2)
})

test('a page overtaken by another one is still shown in its turn', async ({ phone, expectedErrors }) => {
  expectedErrors.push(/404/)
  await openFeature(phone, {
    files: {
      'pages/first.xml': view('<zov:outputText value="Hello"/>'),
      'pages/second.xml': view('<zov:outputText value="#{person.name}"/>'),
    },
    application: () => ({ beans: { person: { name: 'Ada' } } }),
  })
  await phone.getByText('Hello').waitFor()
  const shown = await phone.evaluate(async () => {
    container.standIn.delay = 20
    const pages = ['pages/second.xml', 'pages/missing.xml', 'pages/first.xml']
    const displays = pages.map(page => tavo.qv.api.zov.displayZovPage(page))
    return Promise.all(
      displays.map(display =>
        display.then(
          ([view]: Element[]) => view!.textContent,
          () => 'failed',
        ),
      ),
    )
  })
  expect(shown).toEqual(['Ada', 'failed', 'Hello'])
})

test('every popup of a button is found by the name that the model gives it', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(`
        <zov:commandButton text="Open">
          <zov:showPopupBehavior type="tapHold" popupId="#{names.help}"/>
          <zov:showPopupBehavior popupId="#{names.order}"/>
        </zov:commandButton>
        <zov:popup id="help"><zov:outputText value="Some help"/></zov:popup>
        <zov:popup id="order"><zov:outputText value="Your order"/></zov:popup>`),
    },
    application: () => ({ beans: { names: { help: 'help', order: 'order' } } }),
  })
  await phone.getByText('Open').tap()
  await phone.getByText('Your order').waitFor()
})

test('rows that never arrive are not requested again and again', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(`
        <zov:listView var="row" value="#{shop.rows.collectionModel}" fetchSize="-1">
          <zov:listItem><zov:outputText value="#{row.id}"/></zov:listItem>
        </zov:listView>
        <zov:outputText value="Hello"/>`),
    },
    application: () => {
      const rows = new Collection(
        Array.from({ length: 60 }, (_, id) => ({ id })),
        { key: 'id' },
      )
      const range = rows.range.bind(rows)
      rows.range = (direction, key) => (key === undefined ? range(direction) : [])
      return { beans: { shop: { rows } } }
    },
  })
  await phone.getByText('Hello').waitFor()
  await waitUntilIdle(phone)
  const { length } = await phone.evaluate(() =>
    container.standIn.requests.filter(({ method }) => method === 'fetchSetRelativeTo'),
  )
  expect(length).toBe(1)
})

test('the focus moves to the field that needs correction, but the user may leave it', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(`
        <zov:validationGroup id="group">
          <zov:inputText label="Name" value="#{o.name}" required="true" hintText="#{o.hint}"/>
          <zov:inputText label="Amount" value="#{o.amount}" hintText="#{o.hint}"/>
          <zov:inputText label="Note" value="#{o.note}"/>
        </zov:validationGroup>
        <zov:commandButton text="Save" actionListener="#{o.save}">
          <zov:validationBehavior group="group"/>
        </zov:commandButton>`),
    },
    application: () => {
      const refuse = () => {
        throw new Error('At most 10.')
      }
      const order = { name: '', note: '', hint: 'old', saved: 0, save: () => order.saved++ }
      Object.defineProperty(order, 'amount', { get: () => 1, set: refuse, enumerable: true })
      return { beans: { o: order } }
    },
  })
  const ok = phone.getByText('OK')
  const marked = () => phone.locator('.zov-failing label').allTextContents()
  const focused = () => phone.evaluate(() => document.activeElement!.closest('.field')?.textContent)
  await phone.getByText('Save').tap()
  await ok.tap()
  expect([await marked(), await focused()]).toEqual([['Name'], 'Name'])
  // Only the hint has changed, but the field is rendered again.
  await write(phone, '#{o.hint}', 'new')
  await phone.locator('[placeholder=new]').first().waitFor()
  expect(await marked()).toEqual(['Name'])

  await phone.getByLabel('Name').fill('Ann')
  expect(await marked()).toEqual([])
  await phone.getByLabel('Amount').fill('19')
  await phone.getByLabel('Note').tap()
  await ok.tap()
  expect([await marked(), await focused()]).toEqual([['Amount'], 'Amount'])
  // The user may continue with something else, but not save.
  await phone.getByLabel('Note').tap()
  await phone.getByLabel('Note').fill('Soon')
  await phone.getByText('Save').tap()
  await ok.tap()
  expect([await marked(), await focused()]).toEqual([['Amount'], 'Amount'])
  await phone.getByText('Save').tap()
  await ok.tap()
  expect([await marked(), await focused()]).toEqual([['Amount'], 'Amount'])
  expect(await read(phone, '#{o.saved}')).toBe(0)
})

test('no class that comes with the data lets a row cover the page', async ({ phone }) => {
  const content = `
    <zov:listView var="job" value="#{jobs.list}">
      <zov:listItem><zov:outputText value="Call 0900-1234" styleClass="is-#{job.state}"/></zov:listItem>
    </zov:listView>`
  await openFeature(phone, {
    files: { 'pages/jobs.xml': view(`<zov:panelPage>${content}</zov:panelPage>`) },
    application: () => ({ beans: { jobs: { list: [{ state: 'new' }] } } }),
  })
  await phone.locator('.is-new').waitFor()
  const covering = await phone.evaluate(() => {
    const text = document.querySelector('.is-new')!
    const look = text.className
    const rules = [...document.styleSheets].flatMap(sheet => [...sheet.cssRules])
    const classes = new Set(rules.flatMap(({ cssText }) => cssText.match(/(?<=\.)[a-z][\w-]*/gi) ?? []))
    return [...classes].filter(name => {
      text.className = `${look} ${name}`
      return text.contains(document.elementFromPoint(innerWidth / 2, innerHeight - 9))
    })
  })
  expect(covering).toEqual([])
})
