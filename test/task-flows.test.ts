import { openFeature, view } from './feature.ts'
import { test } from './harness.ts'

const configuration = `
  <tavoc-mobile-config>
    <view id="order"><page>/pages/order.xml</page></view>
    <view id="receipt"><page>/pages/receipt.xml</page></view>
    <task-flow-call id="discount">
      <task-flow-reference><document>flows/discount.xml</document><id>discount</id></task-flow-reference>
      <input-parameter><name>percent</name><value>#{order.discount}</value></input-parameter>
      <return-value><name>percent</name><value>#{order.discount}</value></return-value>
    </task-flow-call>
    <router id="size">
      <case><expression>#{order.total == 0}</expression><outcome>empty</outcome></case>
      <case><expression>#{order.total &lt; 500}</expression><outcome>usual</outcome></case>
      <default-outcome>large</default-outcome>
    </router>
    <method-call id="submit">
      <method>#{order.submit}</method>
      <parameter><class>java.lang.String</class><value>phone</value></parameter>
      <parameter><class>java.lang.Integer</class><value>#{order.discount}</value></parameter>
      <outcome><to-string/></outcome>
    </method-call>

    <control-flow-rule>
      <from-activity-id>order</from-activity-id>
      <control-flow-case>
        <from-outcome>submit</from-outcome><if>#{order.isSubmitted}</if><to-activity-id>receipt</to-activity-id>
      </control-flow-case>
    </control-flow-rule>
    <control-flow-rule>
      <from-activity-id>*</from-activity-id>
      <control-flow-case><from-outcome>submit</from-outcome><to-activity-id>size</to-activity-id></control-flow-case>
      <control-flow-case><from-outcome>usual</from-outcome><to-activity-id>submit</to-activity-id></control-flow-case>
      <control-flow-case><from-outcome>submitted</from-outcome><to-activity-id>receipt</to-activity-id></control-flow-case>
      <control-flow-case><from-outcome>discount</from-outcome><to-activity-id>discount</to-activity-id></control-flow-case>
      <control-flow-case><from-outcome>chosen</from-outcome><to-activity-id>order</to-activity-id></control-flow-case>
    </control-flow-rule>
  </tavoc-mobile-config>`

const discount = `
  <tavoc-mobile-config>
    <task-flow-definition id="discount">
      <default-activity>choose</default-activity>
      <input-parameter-definition><name>percent</name><required/></input-parameter-definition>
      <return-value-definition><name>percent</name><value>#{pageFlowScope.percent}</value></return-value-definition>
      <view id="choose"><page>/pages/discount.xml</page></view>
      <task-flow-return id="chosen"><outcome><name>chosen</name></outcome></task-flow-return>
      <control-flow-rule>
        <from-activity-id>choose</from-activity-id>
        <control-flow-case><to-activity-id>chosen</to-activity-id></control-flow-case>
      </control-flow-rule>
    </task-flow-definition>
  </tavoc-mobile-config>`

test('task flows lead through an order, into a flow of its own and back', async ({
  phone,
  expectedErrors,
}) => {
  await openFeature(phone, {
    files: {
      'pages/order.xml': view(`
        <zov:outputText value="Order with #{order.discount} % off"/>
        <zov:commandButton text="Discount" action="discount"/>
        <zov:commandButton text="Submit" action="submit"/>
        <zov:commandButton text="Back" action="__back"/>`),
      'pages/discount.xml': view(`
        <zov:outputText value="Now #{pageFlowScope.percent} %"/>
        <zov:commandButton text="Ten" action="take">
          <zov:setPropertyListener from="10" to="#{pageFlowScope.percent}"/>
        </zov:commandButton>
        <zov:commandButton text="Cancel" action="__back"/>`),
      'pages/receipt.xml': view(`
        <zov:outputText value="Sent by #{order.sentBy}"/>
        <zov:commandButton text="Change" action="__back"/>`),
      'tavoc-mobile-config.xml': configuration,
      'flows/discount.xml': discount,
    },
    application: () => {
      const order = {
        total: 120,
        discount: 0,
        isSubmitted: false,
        sentBy: '',
        submit(device: string, percent: number) {
          order.sentBy = `${device}, ${percent} % off`
          order.isSubmitted = true
          return 'submitted'
        },
      }
      return { beans: { order } }
    },
  })
  const press = async (name: string, next: string) => {
    // Pages on their way take no taps.
    await phone.waitForFunction('!zov?.transitioning')
    await phone.getByRole('button', { name, exact: true }).tap()
    await phone.getByText(next, { exact: true }).waitFor()
  }
  await phone.getByText('Order with 0 % off').waitFor()
  await press('Discount', 'Now 0 %')
  await press('Cancel', 'Order with 0 % off')
  await press('Discount', 'Now 0 %')
  await press('Ten', 'Order with 10 % off')
  await press('Submit', 'Sent by phone, 10 % off')
  await press('Change', 'Order with 10 % off')

  // The flow in which the discount was chosen is over.
  expectedErrors.push(/back navigation is not valid from the current view/)
  const refused = phone.waitForEvent('console', line => line.text().includes('back navigation is not valid'))
  await press('Back', 'Order with 10 % off')
  await refused
  await press('Submit', 'Sent by phone, 10 % off')
})

test('who has left a flow is back at its caller, also when what it returns is refused', async ({
  phone,
  expectedErrors,
}) => {
  expectedErrors.push(/Navigation failed: Too much/)
  await openFeature(phone, {
    files: {
      'pages/order.xml': view(`
        <zov:outputText value="Order with #{order.discount} % off"/>
        <zov:commandButton text="Discount" action="discount"/>`),
      'pages/discount.xml': view('<zov:commandButton text="Take it" action="take"/>'),
      'tavoc-mobile-config.xml': configuration,
      'flows/discount.xml': discount,
    },
    application: () => ({
      beans: {
        order: {
          get discount() {
            return 5
          },
          set discount(_value) {
            throw new Error('Too much.')
          },
        },
      },
    }),
  })
  await phone.getByText('Discount').tap()
  await phone.getByText('Take it').tap()
  await phone.getByRole('alertdialog').getByText('Too much.').waitFor()
  await phone.getByText('OK').tap()
  await phone.getByText('Order with 5 % off').waitFor()
  await phone.waitForFunction('!zov?.transitioning')
  await phone.getByText('Discount').tap()
  await phone.getByText('Take it').waitFor()
})
