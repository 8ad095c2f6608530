import { expect } from 'vitest'
import { flow, openFeature, read, view } from './feature.ts'
import { test } from './harness.ts'

const files = {
  'pages/name.xml': view(`
    <zov:inputText id="name" label="Name" value="#{person.name}"/>
    <zov:outputText id="greeting" value="Hello #{person.name}"/>
    <zov:commandButton id="next" text="Next" action="thanks"/>`),
  'pages/thanks.xml': view(`
    <zov:outputText id="thanks" value="Thank you, #{person.name}"/>
    <zov:commandButton id="back" text="Back" action="__back"/>`),
  'tavoc-mobile-config.xml': flow('name', 'thanks'),
}

test('shows a value of the Java layer, writes an edit back, and follows a button', async ({ phone }) => {
  await openFeature(phone, { files, application: () => ({ beans: { person: { name: 'Ada' } } }) })
  await phone.getByText('Hello Ada').waitFor()
  await phone.getByLabel('Name').fill('Grace')
  await phone.getByText('Next').tap()
  await phone.getByText('Thank you, Grace').waitFor()
  expect(await read(phone, '#{person.name}')).toBe('Grace')
  await phone.getByText('Back').tap()
  await phone.getByText('Hello Grace').waitFor()
})

test('images are found beside their page, or from the root of the feature, if they have a source', async ({
  phone,
}) => {
  const sources = ['icon.png', 'icons\\new\\icon.png', '/images/logo.png', '', 'data:,']
  const images = sources.map(source => `<zov:image source="${source}" shortDesc="${source}."/>`)
  const pages = { 'pages/first.xml': view(images.join('')) }
  const pictures = ['pages/icon.png', 'pages/icons/new/icon.png', 'images/logo.png']
  await openFeature(phone, {
    files: { ...pages, ...Object.fromEntries(pictures.map(path => [path, ''])) },
    application: () => ({}),
  })
  await phone.locator('.zov-image').last().waitFor()
  const shown = await phone
    .locator('.zov-image')
    .evaluateAll(elements => elements.map(element => element.getAttribute('src')))
  const folder = 'test-feature/public_html'
  expect(shown).toEqual([
    `${folder}/pages/icon.png`,
    `${folder}/pages/icons/new\\icon.png`,
    `${folder}/images/logo.png`,
    null,
    'data:,',
  ])
})

test.for([
  ['setContext', 'tavo.setContext with empty string failed'],
  ['loadBundle', "'greetings'"],
  ['processBatchRequests', 'tavo.setContext with empty string failed'],
])('a page is shown with all that is available if %s fails', async ([method, logged], { phone }) => {
  const lines: string[] = []
  phone.on('console', message => lines.push(message.text()))
  await phone.addInitScript(failing => {
    const page = globalThis as any
    addEventListener('load', () => {
      const { tavoqv } = page
      // The page is about to be shown.
      const { getZovIncludeList } = tavoqv
      tavoqv.getZovIncludeList = (...callbacks: unknown[]) => {
        page.container.standIn.failNext(failing)
        getZovIncludeList(...callbacks)
      }
    })
  }, method)
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(`
        <zov:loadBundle basename="greetings" var="greetings"/>
        <zov:loadBundle basename="names" var="names"/>
        <zov:outputText value="#{names.ada} is #{person.age}"/>`),
    },
    application: () => ({
      beans: { person: { age: 36 } },
      bundles: { greetings: { hello: 'Hello' }, names: { ada: 'Ada' } },
    }),
  })
  await phone.getByText('Ada is 36').waitFor()
  expect(lines.join()).toContain(logged)
  expect(await phone.locator('.zov-messages-item').count()).toBe(1)
})

test.for([true, false])(
  'while the phone is idle, the next pages are prepared, one step ahead (requestIdleCallback: %s)',
  async (saysWhenIdle, { phone }) => {
    if (!saysWhenIdle) await phone.addInitScript('delete globalThis.requestIdleCallback')
    const asked: string[] = []
    phone.on('request', request => asked.push(request.url().split('/').at(-1)!))
    await openFeature(phone, {
      files: {
        'pages/first.xml': view('<zov:commandButton text="Next" action="second"/>'),
        'pages/second.xml': view('<zov:listView/><zov:commandButton text="Pop up" action="third"/>'),
        'pages/third.xml': view('<zov:popup id="popup"/>'),
        'tavoc-mobile-config.xml': flow('first', 'second').replace(
          '<control-flow-rule>',
          `<view id="third"><page>/pages/third.xml</page></view>
          <control-flow-rule>
            <from-activity-id>sec*</from-activity-id>
            <control-flow-case><to-activity-id>third</to-activity-id></control-flow-case>
          </control-flow-rule>$&`,
        ),
      },
      application: () => ({}),
    })
    await expect.poll(() => asked).toContain('zov-listView.js')
    await phone.waitForTimeout(500)
    expect(asked).not.toContain('third.xml')
    await phone.getByText('Next').tap()
    await expect.poll(() => asked).toContain('zov-popup.js')
    expect(asked.filter(file => file === 'second.xml')).toHaveLength(1)
  },
)

test('a page requests the values that it shows, once, and nothing else', async ({ phone }) => {
  const show = (name: string, attributes = '') =>
    `<zov:outputText id="${name}" value="#{shop.${name}}" ${attributes}/>`
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(`
        <zov:panelPage><zov:facet name="header">${show('title')}</zov:facet>${show('count()')}</zov:panelPage>
        ${show('secret', 'rendered="false"')}
        ${show('hidden', 'rendered="#{shop.isOpen}"')}
        ${show('wrong.', 'inlineStyle="color: red"')}
        <zov:popup id="popup">${show('help')}</zov:popup>`),
    },
    application: () => {
      const reads: string[] = []
      const values = { title: 'Bread', count: () => 3, secret: 'x', hidden: 'x', isOpen: false, help: 'x' }
      const shop = new Proxy(values, {
        get(target, name, receiver) {
          if (typeof name === 'string') reads.push(name)
          return Reflect.get(target, name, receiver)
        },
      })
      Object.assign(globalThis, { reads })
      return { beans: { shop } }
    },
  })
  await phone.getByText('Bread').waitFor()
  await phone.getByText('3', { exact: true }).waitFor()
  expect(await phone.evaluate('[...new Set(reads)].sort()')).toEqual(['count', 'isOpen', 'title'])
  const requests: unknown[] = await phone.evaluate('container.standIn.requests')
  expect(requests.filter(request => JSON.stringify(request).includes('shop.count()'))).toHaveLength(1)
  expect(await phone.locator('.zov-messages-item').count()).toBe(1)
})
