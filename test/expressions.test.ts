import { expect } from 'vitest'
import { openFeature, view } from './feature.ts'
import { test } from './harness.ts'

const toRule = (from: string, ...outcomes: string[]) => `
  <control-flow-rule>
    <from-activity-id>${from}</from-activity-id>
    ${outcomes.map(to => `<control-flow-case><from-outcome>${to}</from-outcome><to-activity-id>${to}</to-activity-id></control-flow-case>`).join('')}
  </control-flow-rule>`

test.for([
  ['the Java layer', ''],
  ['what the page has read', '<zov:outputText value="#{o.customer}"/>'],
])('an order adds up, and a router recognises a new customer by %s', async ([, shown], { phone }) => {
  await openFeature(phone, {
    files: {
      'pages/order.xml': view(`${shown}
        <zov:outputText value="Total: #{o.price + o.tax + o.ship}"/>
        <zov:outputText value="No lines" rendered="#{empty o.lines}"/>
        <zov:outputText value="Late since #{o.due}" rendered="#{o.due lt o.now}"/>
        <zov:outputText value="Articles: #{o.count()}"/>
        <zov:commandButton text="Add" actionListener="#{o.add}"/>
        <zov:commandButton text="Next" action="who"/>`),
      'pages/new.xml': view('<zov:outputText value="Who are you?"/>'),
      'pages/known.xml': view('<zov:outputText value="Welcome back"/>'),
      'tavoc-mobile-config.xml': `
        <tavoc-mobile-config>
          ${['order', 'new', 'known'].map(id => `<view id="${id}"><page>/pages/${id}.xml</page></view>`).join('')}
          <router id="who">
            <case><expression>#{o.customer == null}</expression><outcome>new</outcome></case>
            <default-outcome>known</default-outcome>
          </router>
          ${toRule('order', 'who')}${toRule('who', 'new', 'known')}
        </tavoc-mobile-config>`,
    },
    application: () => {
      const lines: string[] = []
      const dates = { due: new Date(2013, 0, 5), now: new Date(2013, 0, 6) }
      const o = { price: 10, tax: null, ship: 5, customer: null, lines, ...dates }
      return { beans: { o: { ...o, count: () => lines.length, add: () => void lines.push('Tea') } } }
    },
  })
  const shows = (text: string) => phone.getByText(text, { exact: true }).waitFor()
  for (const text of ['Total: 15', 'No lines', 'Late since 1/5/13', 'Articles: 0']) await shows(text)
  await phone.getByText('Add').tap()
  await shows('Articles: 1')
  expect(await phone.getByText('No lines').count()).toBe(0)
  await phone.getByText('Next').tap()
  await shows('Who are you?')
})
