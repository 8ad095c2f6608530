import { expect } from 'vitest'
import type { Container } from '../src/container/index.ts'
import { flow, openFeature, view, waitUntilIdle } from './feature.ts'
import { test } from './harness.ts'

declare const container: { standIn: Container }
declare const tavo: any

/** A tag that counts its visits in its client state, and a transition that records its direction. */
const script = `
  const { getClientState, setClientState } = tavo.qv.api.zov
  const heard = (window.heard = [])
  const tell = what => (_root, node) => heard.push(what + ' ' + node.getId())
  zov.registerRenderers('zov', {
    visits: {
      create(node, id) {
        const root = document.createElement('p')
        root.textContent = 'Visit ' + ((getClientState(id) ?? 0) + 1)
        return root
      },
      preDestroy(_root, node) {
        setClientState(node.getId(), (getClientState(node.getId()) ?? 0) + 1)
      },
      destroy: tell('destroy'),
    },
  })
  zov.registerTransitionHandler('turn', async (_current, _next, isBack) => {
    heard.push(isBack ? 'back' : 'on')
  })`

test.for([
  ['by itself', ''],
  ['with its bindings', '&useVorlanWay=true'],
])('a view keeps its state %s, and each element is destroyed once', async ([_way, query], { phone }) => {
  const feature = {
    files: {
      'pages/first.xml': view(`
        <zov:visits id="a"/><zov:visits id="b"/>
        <zov:commandButton text="Next" action="second"/>`),
      'pages/second.xml': view('<zov:visits id="a"/><zov:commandButton text="Back" action="__back"/>'),
      'tavoc-mobile-config.xml': flow('first', 'second'),
      'visits.js': script,
    },
    application: () => ({ includes: [{ file: 'visits.js', type: 'JavaScript' as const }] }),
  }
  await openFeature(phone, feature, query)
  const texts = () => phone.locator('.zov-visits').allTextContents()
  await phone.getByText('Next').tap()
  await phone.getByText('Back').waitFor()
  expect(await texts()).toEqual(['Visit 1'])
  await phone.getByText('Back').tap()
  await phone.getByText('Next').waitFor()
  expect(await texts()).toEqual(['Visit 2', 'Visit 2'])
  expect(await phone.evaluate('heard')).toEqual(['destroy a', 'destroy b', 'on', 'destroy a', 'back'])
  const ids = await phone.locator('[id]').evaluateAll(elements => elements.map(element => element.id))
  expect(new Set(ids).size).toBe(ids.length)

  // The state of a view is discarded when the user goes back from it.
  await phone.getByText('Next').tap()
  await phone.getByText('Back').waitFor()
  expect(await texts()).toEqual(['Visit 1'])
})

test('a page or method that fails is logged, and the user is told once and can continue', async ({
  phone,
  expectedErrors,
}) => {
  expectedErrors.push(/404/, /Navigation failed/, /No children/)
  const lines: string[] = []
  phone.on('console', message => lines.push(message.text()))
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(`
        <zov:commandButton text="Missing" action="missing"/>
        <zov:commandButton text="Malformed" action="malformed"/>
        <zov:commandButton text="Misplaced" action="misplaced"/>
        <zov:commandButton text="Fragile" action="fragile"/>
        <zov:commandButton text="Failing" action="#{order.submit}"/>
        <zov:commandButton text="Back" action="__back"/>
        <zov:commandButton text="Next" action="last"/>`),
      'pages/malformed.xml': '<zov:view xmlns:zov="urn:quorix:tavoqv:zov">\n  <zov:outputText>\n</zov:view>',
      'pages/misplaced.xml': '<zov:facet xmlns:zov="urn:quorix:tavoqv:zov"/>',
      'pages/fragile.xml': view('<zov:fragile/>'),
      'pages/last.xml': view('<zov:outputText value="Thank you"/>'),
      'tavoc-mobile-config.xml': flow('first', 'missing', 'malformed', 'misplaced', 'fragile', 'last'),
      'fragile.js': `
        const visitChildren = () => { throw new Error('No children') }
        zov.registerRenderers('zov', { fragile: { create: () => document.createElement('p'), visitChildren } })`,
    },
    application: () => ({
      includes: [{ file: 'fragile.js', type: 'JavaScript' as const }],
      beans: {
        order: {
          submit() {
            throw new Error('Sold out.')
          },
        },
      },
    }),
  })
  for (const [button, message, told = 'This action is not possible right now.'] of [
    ['Missing', 'missing.xml'],
    ['Malformed', 'line 3'],
    ['Misplaced', 'misplaced.xml'],
    ['Fragile', 'No children'],
    ['Failing', 'Sold out.', 'Sold out.'],
    ['Back', 'back navigation is not valid'],
  ] as const) {
    await phone.getByText(button).tap()
    await expect.poll(() => lines.join()).toContain(message)
    await waitUntilIdle(phone)
    expect(await phone.locator('.zov-view-container').getAttribute('data-pagename')).toContain('first.xml')
    expect(await phone.locator('.zov-messages-item').allTextContents()).toEqual([told])
    await phone.getByText('OK').tap()
  }
  await phone.getByText('Next').tap()
  await phone.getByText('Thank you').waitFor()
})

test.for([
  ['the view that he wanted to leave', flow('first', 'second')],
  [
    'the start of the feature, when that view went with its flow',
    `
    <tavoc-mobile-config>
      <view id="first"><page>/pages/first.xml</page></view>
      <task-flow-call id="call">
        <task-flow-reference><document>flows/second.xml</document><id>second</id></task-flow-reference>
      </task-flow-call>
      <control-flow-rule>
        <from-activity-id>first</from-activity-id>
        <control-flow-case><to-activity-id>call</to-activity-id></control-flow-case>
      </control-flow-rule>
    </tavoc-mobile-config>`,
  ],
] as const)('a failed way back ends at %s', async ([place, configuration], { phone, expectedErrors }) => {
  expectedErrors.push(/No children/, /The feature begins anew/)
  await openFeature(phone, {
    files: {
      'pages/first.xml': view('<zov:once/><zov:commandButton text="Next" action="second"/>'),
      'pages/second.xml': view(`
        <zov:inputText label="Name" value="#{person.name}"/>
        <zov:outputText value="Hello #{person.name}."/>
        <zov:visits id="visits"/>
        <zov:commandButton text="Back" action="__back"/>`),
      'tavoc-mobile-config.xml': configuration,
      'flows/second.xml': `
        <tavoc-mobile-config>
          <task-flow-definition id="second">
            <default-activity>second</default-activity>
            <view id="second"><page>/pages/second.xml</page></view>
          </task-flow-definition>
        </tavoc-mobile-config>`,
      'visits.js': `${script}
        let isShown = false
        const visitChildren = () => {
          if (isShown) throw new Error('No children')
        }
        const postDisplay = () => { isShown = true }
        zov.registerRenderers('zov', { once: { create: () => document.createElement('p'), visitChildren, postDisplay } })`,
    },
    application: () => ({
      includes: [{ file: 'visits.js', type: 'JavaScript' as const }],
      beans: { person: { name: 'Ada' } },
    }),
  })
  await phone.getByText('Next').tap()
  await phone.getByText('Hello Ada.').waitFor()
  await phone.waitForFunction('!zov?.transitioning')
  await phone.getByText('Back').tap()
  if (place.startsWith('the start')) {
    await phone.getByText('Next').tap()
    await phone.getByText('Hello Ada.').waitFor()
    return
  }
  await phone.getByText('This action is not possible right now.').waitFor()
  await phone.getByText('OK').tap()
  await phone.getByText('Visit 2').waitFor()
  await phone.getByLabel('Name').fill('Grace')
  await phone.getByLabel('Name').blur()
  await phone.getByText('Hello Grace.').waitFor()
  expect(await phone.locator('.zov-view-container').count()).toBe(1)
})

test('navigating while typing loses nothing, and typing continues if the page stays', async ({ tablet }) => {
  await openFeature(tablet, {
    files: {
      'pages/first.xml': view('<zov:inputText label="Name" value="#{person.name}"/>'),
      'pages/second.xml': view('<zov:outputText value="Hello #{person.name}."/>'),
      'tavoc-mobile-config.xml': flow('first', 'second'),
    },
    application: () => ({ beans: { person: { name: '' } } }),
  })
  const field = tablet.getByLabel('Name')
  await field.fill('Gra')
  await tablet.evaluate(() => tavo.qv.api.zov.doNavigation('nowhere'))
  await tablet.keyboard.type('ce')
  expect(await field.inputValue()).toBe('Grace')

  await tablet.evaluate(() => {
    container.standIn.delay = 50
    tavo.qv.api.zov.doNavigation('second')
  })
  // During the transition, nothing can be typed that would be lost.
  await field.focus()
  await tablet.keyboard.type('!')
  await tablet.getByText('Hello Grace.').waitFor()
})

test('a page may arrive while an empty view is moving in', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/first.xml': view('<zov:commandButton text="Next" action="second"/>'),
      'pages/second.xml': view('<zov:outputText value="Thank you, #{person.name}"/>'),
      'tavoc-mobile-config.xml': flow('first', 'second'),
    },
    application: () => ({
      beans: { person: { name: 'Ada' } },
      configuration: { zovTransitionMode: 'placeholder' },
    }),
  })
  await phone.getByText('Next').waitFor()
  await phone.evaluate(() => {
    container.standIn.delay = 200
  })
  await phone.getByText('Next').tap()
  await phone.locator('.zov-view-container.current:empty').waitFor({ state: 'attached' })
  await phone.getByText('Thank you, Ada').waitFor()
  await waitUntilIdle(phone)
  expect(await phone.locator('.zov-view-container').count()).toBe(1)
  expect(await phone.evaluate('zov.acceptEvent()')).toBe(true)
})

test('of two outcomes at once, the second starts from the view that the first led to', async ({ phone }) => {
  const pages = ['first', 'second', 'third']
  await openFeature(phone, {
    files: {
      ...Object.fromEntries(
        pages.map(page => [`pages/${page}.xml`, view(`<zov:outputText value="${page}"/>`)]),
      ),
      'tavoc-mobile-config.xml': flow(...pages).replace('>first</from-activity-id>', '>*</from-activity-id>'),
    },
    application: () => ({}),
  })
  await phone.getByText('first').waitFor()
  await phone.evaluate(() =>
    Promise.all(['second', 'third', '__back'].map(outcome => tavo.qv.api.zov.doNavigation(outcome))),
  )
  expect(await phone.locator('.zov-view-container').allTextContents()).toEqual(['second'])
})

test('the user can go on, and is told of errors, after going back before there was a page', async ({
  phone,
  expectedErrors,
}) => {
  expectedErrors.push(/Navigation failed/, /Cannot read properties of null/)
  await openFeature(phone, {
    files: {
      'pages/first.xml': view(`
        <zov:commandButton text="Back" action="__back"/>
        <zov:commandButton text="Next" action="second"/>`),
      'pages/second.xml': view('<zov:outputText value="Thank you"/>'),
      'tavoc-mobile-config.xml': flow('first', 'second'),
    },
    application: () => {
      tavo.qv.api.zov.doNavigation('__back')
      return {}
    },
  })
  await phone.getByText('Back').tap()
  await phone.getByText('OK').tap()
  await phone.getByText('Next').tap()
  await phone.getByText('Thank you').waitFor()
})
