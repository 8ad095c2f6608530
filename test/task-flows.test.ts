import { expect } from 'vitest'
import { openFeature, view } from './feature.ts'
import { press, test } from './harness.ts'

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
  // Shown already while its page is still on the way.
  await phone.locator('.current').getByLabel('Product').selectOption('Paper cups, 250 ml, 1,000')
  await phone.getByLabel('Quantity').fill('12')
  await phone.getByLabel('Quantity').blur()
  await follow('Add to order', '12 × 1,000')
  await follow('Submit', 'A large order')
  await follow('Back', 'Remove')
  await follow('Submit', 'A large order')
  await follow('Submit', 'Your last order: 5065')

  // The order is closed, and the feature goes on.
  expectedErrors.push(/back navigation is not valid from the current view/)
  await phone.evaluate(`tavo.qv.api.zov.doNavigation('__back')`)
  await follow('New', 'Company')
  await follow('Cancel', 'Your last order: 5065')
})

test.for([
  ['what it returns is refused', '#{order.discount}', 'Too much.'],
  ['the next page is missing', '#{order.percent}', 'Unable to load the XML file'],
])(
  'who has left a flow is back at its caller, also when %s',
  async ([, target, reason], { phone, expectedErrors }) => {
    expectedErrors.push(/404/)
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
    if (reason === 'Too much.') await phone.getByText('OK').tap()
    await phone.getByText('Your order').waitFor()
    await phone.waitForFunction('!zov?.transitioning')
    await phone.getByText('Discount').tap()
    await phone.getByText('Take it').waitFor()
  },
)
