import { expect } from 'vitest'
import type { Collection as CollectionClass } from '../src/container/index.ts'
import { flow, openFeature, read, view, waitUntilIdle, write } from './feature.ts'
import { press, test } from './harness.ts'

declare const Collection: typeof CollectionClass

test('the sample leads through its task flows and back', async ({ phone, expectedErrors }) => {
  const follow = async (button: string, next: string) => {
    await press(phone, button)
    await phone.getByText(next).waitFor()
  }
  await phone.goto('bootstrap.html?featureRoot=customers&file=pages/customers.xml')
  await phone.getByText('Bakewell Hotel').tap()
  await phone.getByText('3 Station Road').waitFor()
  await follow('Take an order', 'Unpaid invoices')
  await follow('Back', '3 Station Road')
  await follow('Back', 'Customers: 12')

  await phone.waitForFunction('!zov?.transitioning')
  await phone.getByText('Ivy House').tap()
  await phone.getByText('33 Park Avenue').waitFor()
  await follow('Take an order', '£0.00')
  await follow('Cancel', '33 Park Avenue')
  await follow('Take an order', '£0.00')
  // The field is already visible while its page is still moving in.
  await phone.locator('.current').getByLabel('Product').selectOption('Paper cups, 250 ml, 1,000')
  await phone.getByLabel('Quantity').fill('12')
  await phone.getByLabel('Quantity').blur()
  await follow('Add to order', '12 × 1,000')
  await follow('Submit', 'A large order')
  await follow('Back', 'Remove')
  await follow('Submit', 'A large order')
  await follow('Submit', 'Your last order: 5065')

  // The user cannot return to the submitted order, and the feature continues.
  expectedErrors.push(/back navigation is not valid from the current view/)
  await phone.evaluate(`tavo.qv.api.zov.doNavigation('__back')`)
  await phone.getByText('OK').tap()
  await follow('New', 'Company')
  await follow('Cancel', 'Your last order: 5065')
})

test('a router uses the values of the page, and the page keeps working if the router leads nowhere', async ({
  phone,
}) => {
  await openFeature(phone, {
    files: {
      'pages/form.xml': view(`
        <zov:inputText label="Name" value="#{viewScope.name}"/>
        <zov:outputText value="Draft: #{bindings.draft.title}"/>
        <zov:listView var="row" value="#{bindings.lines.collectionModel}">
          <zov:listItem><zov:outputText value="#{row.text}"/></zov:listItem>
        </zov:listView>
        <zov:commandButton text="Check" action="check"/>
        <zov:commandButton text="Send" action="send"/>`),
      'pages/thanks.xml': view('<zov:outputText value="Thank you"/>'),
      'tavoc-mobile-config.xml': `
        <tavoc-mobile-config>
          <view id="form"><page>/pages/form.xml</page></view>
          <view id="thanks"><page>/pages/thanks.xml</page></view>
          <method-call id="count"><method>#{form.count}</method></method-call>
          <router id="complete">
            <case><expression>#{viewScope.name == 'Ada'}</expression><outcome>complete</outcome></case>
          </router>
          <control-flow-rule>
            <from-activity-id>form</from-activity-id>
            <control-flow-case>
              <from-outcome>check</from-outcome><to-activity-id>count</to-activity-id>
            </control-flow-case>
            <control-flow-case>
              <from-outcome>send</from-outcome><to-activity-id>complete</to-activity-id>
            </control-flow-case>
          </control-flow-rule>
          <control-flow-rule>
            <from-activity-id>complete</from-activity-id>
            <control-flow-case>
              <from-outcome>complete</from-outcome><to-activity-id>thanks</to-activity-id>
            </control-flow-case>
          </control-flow-rule>
        </tavoc-mobile-config>`,
    },
    application: () => ({
      beans: { form: { count() {} } },
      bindings: {
        'pages/form.xml': {
          draft: { title: 'Bread' },
          lines: new Collection([{ id: 1, text: 'One loaf' }], { key: 'id' }),
        },
      },
    }),
  })
  await phone.getByLabel('Name').fill('Bob')
  for (const [button, change] of [
    ['Check', 'Rolls'],
    ['Send', 'Cake'],
  ] as const) {
    await phone.getByText(button).tap()
    await waitUntilIdle(phone)
    await write(phone, '#{bindings.draft.title}', change)
    await write(phone, '#{bindings.lines.collectionModel.treeNodeBindings.providers["1"].text}', change)
    await expect.poll(() => phone.locator('.zov-listItem').innerText()).toBe(change)
    await phone.getByText(`Draft: ${change}`).waitFor()
    expect(await phone.getByLabel('Name').inputValue()).toBe('Bob')
  }
  await phone.getByLabel('Name').fill('Ada')
  await phone.getByText('Send').tap()
  await phone.getByText('Thank you').waitFor()
})

test.for([
  ['its own bindings', '', 'Saved 3 items as 5065'],
  ['no bindings', 'tavo.qv.api.resetContext()', 'Saved 3 items as'],
] as const)(
  'a page with %s is not updated with those of a flow that it calls',
  async ([, begin, saved], { phone }) => {
    const list = (limit: number) => `
      <zov:listView var="item" value="#{bindings.items.collectionModel}" fetchSize="${limit}">
        <zov:listItem><zov:outputText value="#{item.text}"/></zov:listItem>
      </zov:listView>`
    const page = view(`
      <zov:commandButton text="Submit" action="submit"/>
      <zov:outputText value="#{draft.count()} items"/>
      ${list(1)}
      <zov:panelGroupLayout rendered="#{order.isSaved}">
        <zov:outputText value="Saved #{draft.count()} items as #{bindings.order.number}"/>
        ${list(3)}
      </zov:panelGroupLayout>`)
    const call = `
      <task-flow-call id="submit">
        <task-flow-reference><document>flows/submit.xml</document><id>submit</id></task-flow-reference>
      </task-flow-call>
      <managed-bean>
        <managed-bean-name>draft</managed-bean-name>
        <managed-bean-class>Draft</managed-bean-class>
        <managed-bean-scope>pageFlow</managed-bean-scope>
      </managed-bean>`
    const submit = `
      <tavoc-mobile-config>
        <task-flow-definition id="submit">
          <default-activity>save</default-activity>
          <method-call id="save"><method>#{order.save}</method></method-call>
        </task-flow-definition>
      </tavoc-mobile-config>`
    await openFeature(phone, {
      files: {
        'pages/order.xml': page,
        'flows/submit.xml': submit,
        'tavoc-mobile-config.xml': flow('order', 'submit').replace(/<view id="submit">.*?<\/view>/, call),
      },
      application: () => {
        class Draft {
          count = () => 3
        }
        const order = { isSaved: false, save: () => void (order.isSaved = true) }
        const texts = ['Bread', 'Rolls', 'Cake'].map(text => ({ text }))
        const items = new Collection(texts, { key: 'text', rangeSize: 1 })
        return {
          beans: { order },
          classes: { Draft },
          bindings: { '/pages/order.xml': { order: { number: 5065 }, items } },
        }
      },
    })
    await phone.getByText('Bread').waitFor()
    await phone.evaluate(begin)
    await phone.getByText('Submit').tap()
    await phone.getByText(saved).waitFor()
    if (!begin) await phone.getByText('Cake').waitFor()
    expect(await phone.getByRole('alertdialog').count()).toBe(0)
  },
)

test('a bean that appears on the page during a method call is created with the bindings of the page', async ({
  phone,
}) => {
  const activities = `
    <method-call id="save"><method>#{order.save}</method></method-call>
    <managed-bean>
      <managed-bean-name>receipt</managed-bean-name>
      <managed-bean-class>Receipt</managed-bean-class>
      <managed-bean-scope>pageFlow</managed-bean-scope>
      <managed-property>
        <property-name>number</property-name>
        <value>#{bindings.order.number}</value>
      </managed-property>
    </managed-bean>`
  await openFeature(phone, {
    files: {
      'pages/order.xml': view(`
        <zov:commandButton text="Save" action="save"/>
        <zov:outputText value="Receipt #{receipt.number}" rendered="#{order.isSaved}"/>`),
      'tavoc-mobile-config.xml': flow('order', 'save').replace(/<view id="save">.*?<\/view>/, activities),
    },
    application: () => {
      const order = { isSaved: false, save: () => void (order.isSaved = true) }
      return {
        beans: { order },
        classes: { Receipt: class {} },
        bindings: { '/pages/order.xml': { order: { number: 5065 } } },
      }
    },
  })
  await press(phone, 'Save')
  await phone.getByText('Receipt 5065').waitFor()
})

test('a command that a method disables after a method call cannot be pressed again', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/order.xml': view(`
        <zov:outputText value="Payments: #{order.payments}"/>
        <zov:commandButton text="Pay" action="pay" disabled="#{order.isPaid()}"/>`),
      'tavoc-mobile-config.xml': flow('order', 'pay').replace(
        /<view id="pay">.*?<\/view>/,
        '<method-call id="pay"><method>#{order.pay}</method></method-call>',
      ),
    },
    application: () => {
      const order = { payments: 0, isPaid: () => order.payments > 0, pay: () => void order.payments++ }
      return { beans: { order } }
    },
  })
  await phone.getByText('Payments: 0').waitFor()
  await waitUntilIdle(phone)
  await phone.evaluate('container.standIn.delay = 200')
  const { x, y } = (await phone.getByText('Pay', { exact: true }).boundingBox())!
  for (let tap = 0; tap < 25; tap++) {
    await phone.touchscreen.tap(x + 9, y + 9)
    await phone.waitForTimeout(50)
  }
  await waitUntilIdle(phone)
  expect(await read(phone, '#{order.payments}')).toBe(1)
})

test.for([
  ['what it returns is refused', '#{order.discount}', 'Too much.'],
  ['the next page is missing', '#{order.percent}', 'Unable to load the XML file'],
])(
  'the user returns to the caller of a flow even when %s',
  async ([, target, reason], { phone, expectedErrors }) => {
    expectedErrors.push(/404/, /Navigation failed/)
    const lines: string[] = []
    phone.on('console', message => lines.push(message.text()))
    await openFeature(phone, {
      files: {
        'pages/order.xml': view(`
        <zov:outputText value="Your order"/>
        <zov:commandButton text="Discount" action="discount"/>`),
        'pages/discount.xml': view('<zov:commandButton text="Take it" action="take"/>'),
        'tavoc-mobile-config.xml': `
        <tavoc-mobile-config>
          <view id="order"><page>/pages/order.xml</page></view>
          <view id="thanks"><page>/pages/missing.xml</page></view>
          <task-flow-call id="discount">
            <task-flow-reference><document>flows/discount.xml</document><id>discount</id></task-flow-reference>
            <return-value><name>percent</name><value>${target}</value></return-value>
          </task-flow-call>
          <control-flow-rule>
            <from-activity-id>order</from-activity-id>
            <control-flow-case><to-activity-id>discount</to-activity-id></control-flow-case>
          </control-flow-rule>
          <control-flow-rule>
            <from-activity-id>discount</from-activity-id>
            <control-flow-case><to-activity-id>thanks</to-activity-id></control-flow-case>
          </control-flow-rule>
        </tavoc-mobile-config>`,
        'flows/discount.xml': `
        <tavoc-mobile-config>
          <task-flow-definition id="discount">
            <default-activity>choose</default-activity>
            <return-value-definition><name>percent</name><value>50</value></return-value-definition>
            <view id="choose"><page>/pages/discount.xml</page></view>
            <task-flow-return id="chosen"/>
            <control-flow-rule>
              <from-activity-id>choose</from-activity-id>
              <control-flow-case><to-activity-id>chosen</to-activity-id></control-flow-case>
            </control-flow-rule>
          </task-flow-definition>
        </tavoc-mobile-config>`,
      },
      application: () => ({
        beans: {
          order: {
            set discount(_value: number) {
              throw new Error('Too much.')
            },
          },
        },
      }),
    })
    await phone.getByText('Discount').tap()
    await phone.getByText('Take it').tap()
    await expect.poll(() => lines.join()).toContain(`Navigation failed: ${reason}`)
    expect(await phone.locator('.zov-messages-item').count()).toBe(1)
    await phone.getByText('OK').tap()
    await phone.getByText('Your order').waitFor()
    await phone.waitForFunction('!zov?.transitioning')
    await phone.getByText('Discount').tap()
    await phone.getByText('Take it').waitFor()
  },
)
