import { expect } from 'vitest'
import type { Collection as CollectionClass, Container } from '../src/container/index.ts'
import { flow, openFeature, read, view, waitUntilIdle, write } from './feature.ts'
import { test } from './harness.ts'

declare const Collection: typeof CollectionClass
declare const container: { standIn: Container }
declare const tavo: any
declare const zov: any
declare const jQuery: any

test('without a phone, an edit appears elsewhere and leaves a half-typed field alone', async ({ tablet }) => {
  const content = `
    <zov:inputText label="Name" value="#{order.name}"/>
    <zov:outputText value="For #{order.name}"/>
    <zov:inputText label="Note" value="#{order.note}"/>`
  await openFeature(tablet, {
    files: {
      'pages/order.xml': view(content),
      'model.jso': '{ "order": { "name": "Ada", "note": "" } }',
      'featureLevelIncludes.jso': '[]',
    },
  })
  await tablet.getByText('For Ada').waitFor()
  const note = await tablet.getByLabel('Note').elementHandle()
  await note!.type('Ring twise')
  await note!.press('ArrowLeft')
  // Simulates the browser filling in a field that does not have the focus.
  await tablet.getByLabel('Name').evaluate((input: HTMLInputElement) => {
    input.value = 'Grace'
    for (const type of ['input', 'change']) input.dispatchEvent(new Event(type, { bubbles: true }))
  })
  await tablet.getByText('For Grace').waitFor()
  const seen = await note!.evaluate((input: HTMLInputElement) => [
    input === document.activeElement,
    input.value,
    input.selectionStart,
  ])
  expect(seen).toEqual([true, 'Ring twise', 9])
})

test('a page waits for the phone and for one response with all its values', async ({ phone }) => {
  await phone.addInitScript(() => {
    const hold = (event: Event) => event.stopImmediatePropagation()
    document.addEventListener('deviceready', hold)
    Object.assign(window, {
      tellReady() {
        document.removeEventListener('deviceready', hold)
        document.dispatchEvent(new Event('deviceready'))
      },
    })
  })
  const content = `
    <zov:outputText id="name" value="#{order.name}"/>
    <zov:outputText id="city" value="#{order.city}"/>
    <zov:outputText id="total" value="#{order.total + 1}"/>`
  await openFeature(phone, {
    files: { 'pages/order.xml': view(content) },
    application: () => ({
      beans: {
        order: {
          name: 'Ada',
          total: 4,
          get city() {
            const page = window as { wasDrawn?: boolean }
            page.wasDrawn ??= document.querySelector('.zov-view-container') !== null
            return 'Graz'
          },
          set city(city) {
            Object.defineProperty(this, 'city', { value: city })
          },
        },
      },
    }),
  })
  await phone.waitForLoadState()
  expect(await phone.evaluate(() => container.standIn.requests.length)).toBe(0)

  await phone.evaluate('tellReady()')
  await phone.getByText('Graz').waitFor()
  const seen = await phone.evaluate(() => {
    const requests = container.standIn.requests.filter(({ params }) =>
      JSON.stringify(params).includes('#{order'),
    )
    const elements = ['name', 'city', 'total'].map(id => document.getElementById(id))
    container.standIn.write('#{order.city}', 'Wien')
    return {
      requests: requests.length,
      wasDrawn: (window as { wasDrawn?: boolean }).wasDrawn,
      kept: elements.map(element => element!.isConnected),
      texts: ['name', 'city', 'total'].map(id => document.getElementById(id)!.textContent),
    }
  })
  expect(seen).toEqual({
    requests: 1,
    wasDrawn: false,
    kept: [true, true, true],
    texts: ['Ada', 'Wien', '5'],
  })
})

test('events during a slow call wait for their turn, even if a callback throws', async ({
  phone,
  expectedErrors,
}) => {
  expectedErrors.push(/broken callback/)
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(`
        <zov:commandButton id="slow" text="Slow" actionListener="#{order.check}"/>
        <zov:outputText id="total" value="Total #{order.total}"/>`),
      'pages/second.xml': view('<zov:outputText value="Thank you"/>'),
      'tavoc-mobile-config.xml': flow('first', 'second'),
    },
    application: () => ({ beans: { order: { total: 4, check() {} } } }),
  })
  await phone.getByText('Total 4').waitFor()
  await phone.evaluate(() => {
    const heard: string[] = []
    Object.assign(window, { heard })
    const node = jQuery('#slow').data('zovNode')
    const raise = (name: string) =>
      tavo.qv.api.zov.processZovEvent(node, 'action', null, null, new zov.ActionEvent()).always(() => {
        heard.push(name)
        throw new Error('broken callback')
      })
    new MutationObserver(() => {
      const total = document.getElementById('total')?.textContent
      if (total === 'Total 5' && !heard.includes(total)) heard.push(total)
      if (document.body.textContent!.includes('Thank you') && !heard.includes('page')) heard.push('page')
    }).observe(document.body, { childList: true, subtree: true, characterData: true })

    container.standIn.delay = 100
    raise('first event')
    raise('second event')
    // The end of an animation lets nothing through, and a function that does nothing does not block the others.
    tavo.qv.internal.zov.pauseUIChanges()
    tavo.qv.internal.zov.resumeUIChanges()
    tavo.qv.internal.zov._queueCriticalSectionFunction(() => {})
    container.standIn.write('#{order.total}', 5)
    tavo.qv.api.zov.doNavigation('second')
  })
  await phone.getByText('Thank you').waitFor()
  expect(await phone.evaluate('heard')).toEqual(['first event', 'second event', 'Total 5', 'page'])
})

test('changes that arrive while a page is built reach it together, and not the page being left', async ({
  phone,
}) => {
  const probe = `
        zov.registerRenderers('zov', {
      probe: {
        create(node) {
          const root = document.createElement('b')
          root.textContent = node.getAttribute('value')
          return root
        },
        updateChildren(node) {
          window.updates?.push(node.getId())
          return tavo.qv.api.zov.ZovNodeChangeResult.REFRESH
        },
      },
    })`
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(
        '<zov:probe id="old" value="#{order.total}"/><zov:commandButton text="Next" action="second"/>',
      ),
      'pages/second.xml': view(`
        <zov:probe id="total" value="#{order.total}"/>
        <zov:probe id="city" value="#{order.city}"/>`),
      'tavoc-mobile-config.xml': flow('first', 'second'),
      'probe.js': probe,
    },
    application: () => ({
      beans: { order: { total: 1, city: 'Graz' } },
      includes: [{ file: 'probe.js', type: 'JavaScript' as const }],
    }),
  })
  await phone.getByText('1').waitFor()
  await phone.evaluate(() => {
    Object.assign(window, { updates: [] })
    const { standIn } = container
    standIn.delay = 50
    const { invoke } = standIn.channel
    // The first response with values of the next page also brings changes.
    standIn.channel.invoke = (...args) => {
      if (JSON.stringify(args[1].params).includes('order.city')) {
        standIn.channel.invoke = invoke
        for (const total of [2, 3]) standIn.push({ variableChanges: { 'order.total': total } })
      }
      invoke(...args)
    }
  })
  await phone.getByText('Next').tap()
  await phone.getByText('Graz').waitFor()
  expect(await phone.locator('#total').textContent()).toBe('3')
  expect(await phone.evaluate('updates')).toEqual(['total'])
})

test('a listener in a row writes to that row, and all elements are kept', async ({ phone }) => {
  const content = `
    <zov:iterator var="row" value="#{shop.groups.collectionModel}">
      <zov:listView id="items" var="row" value="#{shop.items.collectionModel}">
        <zov:listItem id="item">
          <zov:outputText value="#{row.name} #{row.state}"/>
          <zov:setPropertyListener from="#{row.next}" to="#{row.state}"/>
        </zov:listItem>
      </zov:listView>
    </zov:iterator>`
  await openFeature(phone, {
    files: { 'pages/shop.xml': view(content) },
    application: () => {
      const rows = Array.from({ length: 9 }, (_, at) => ({
        id: at,
        name: `Item ${at}`,
        state: 'new',
        next: `done ${at}`,
      }))
      const groups = new Collection([{ id: 'a b' }, { id: 'a/b' }], { key: 'id' })
      return { beans: { shop: { groups, items: new Collection(rows, { key: 'id' }) } } }
    },
  })
  await phone.getByText('Item 7 new').first().waitFor()
  const ids = await phone.locator('[id]').evaluateAll(elements => elements.map(element => element.id))
  expect(new Set(ids).size).toBe(ids.length)

  const items = await phone.locator('.zov-listItem').elementHandles()
  await phone.getByText('Item 7 new').first().tap()
  await phone.getByText('Item 7 done 7').nth(1).waitFor()
  const kept = await Promise.all(items.map(item => item.evaluate(element => element.isConnected)))
  expect(kept).not.toContain(false)
  expect(await phone.getByText('done').count()).toBe(2)
})

test('a half-typed text in a row stays when other rows are added', async ({ phone }) => {
  const content = `
    <zov:listView var="row" value="#{shop.rows.collectionModel}">
      <zov:listItem><zov:inputText label="Note #{row.id}" value="#{row.note}"/></zov:listItem>
    </zov:listView>`
  await openFeature(phone, {
    files: { 'pages/shop.xml': view(content) },
    application: () => {
      const rows = new Collection([{ id: 1, note: 'Ring' }], { key: 'id' })
      return { beans: { shop: { rows, add: () => rows.rows.push({ id: 2, note: '' }) } } }
    },
  })
  await phone.getByLabel('Note 1').fill('Ring twi')
  await phone.evaluate(() => tavo.qv.el.invoke('#{shop.add}', [], 'void', [], null, null))
  await phone.getByLabel('Note 2').waitFor()
  await phone.keyboard.type('ce')
  await phone.getByLabel('Note 1').blur()
  await expect.poll(() => read(phone, '#{shop.rows.rows[0].note}')).toBe('Ring twice')
})

test('typed text is written before the tapped button acts', async ({ phone }) => {
  const content = `
    <zov:inputText label="Name" value="#{person.name}"/>
    <zov:commandButton text="Greet" actionListener="#{person.greet}"/>
    <zov:outputText value="#{person.greeting}"/>`
  await openFeature(phone, {
    files: { 'pages/person.xml': view(content) },
    application: () => {
      const person = {
        name: 'Ada',
        greeting: '',
        greet() {
          person.greeting = `Hello ${person.name}`
        },
      }
      return { beans: { person } }
    },
  })
  await phone.getByLabel('Name').tap()
  await phone.keyboard.press('End')
  await phone.keyboard.type(' Lovelace')
  await phone.getByText('Greet').tap()
  await phone.getByText('Hello Ada Lovelace').waitFor()
})

test('a preview shows expressions as they are written, and does not navigate', async ({
  phone,
  expectedErrors,
}) => {
  expectedErrors.push(/404/) // no mock model
  const content = `
    <zov:outputText value="#{order.name}"/>
    <zov:commandButton text="Next" action="second"/>`
  await openFeature(phone, { files: { 'pages/order.xml': view(content) } }, '&zov_dtmode=TRUE')
  await phone.getByText('#{order.name}').waitFor()
  await waitUntilIdle(phone)
  await phone.getByText('Next').tap()
  const modes = await phone.evaluate('[tavo.ZOV_DTMODE, zov.dtmode, zov.getCurrentPageName()]')
  expect(modes).toEqual([true, true, 'pages/order.xml'])
})

test('two fields with the same id keep their own values', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/trip.xml': view(`
        <zov:inputText id="price" label="Price"><zov:convertNumber id="town"/></zov:inputText>
        <zov:inputText id="town" label="From" value="#{trip.from}"/>
        <zov:inputText id="town" label="To" value="#{trip.to}"/>`),
    },
    application: () => ({ beans: { trip: { from: 'Bath', to: 'Leeds' } } }),
  })
  await phone.getByText('To', { exact: true }).waitFor()
  await write(phone, '#{trip.to}', 'York')
  await expect.poll(() => phone.getByLabel('To').inputValue()).toBe('York')
  expect(await phone.getByLabel('From').inputValue()).toBe('Bath')
  expect(await phone.locator('#town').textContent()).toBe('From')
})
