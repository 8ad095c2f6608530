import { expect, test, vi } from 'vitest'
import { TaskFlowId } from './ids.ts'
import { parseTaskFlow } from './parse-task-flow.ts'
import type { Activity, TaskFlowDefinition } from './task-flow.ts'

function parse(body: string): TaskFlowDefinition {
  const text = `<task-flow-definition xmlns:old="old">${body}</task-flow-definition>`
  const { documentElement } = new DOMParser().parseFromString(text, 'text/xml')
  return parseTaskFlow(new TaskFlowId('flows/order.xml', 'order'), documentElement)
}

function parseActivity(element: string): Activity | undefined {
  return [...parse(element).activities.values()][0]
}

test('a flow is parsed with all its parts', () => {
  const flow = parse(`
    <default-activity>none</default-activity><default-activity>edit</default-activity>
    <initializer>#{order.open}</initializer>
    <finalizer>#{order.close}</finalizer>
    <input-parameter-definition><name>id</name><value>#{order.id}</value><required>false</required></input-parameter-definition>
    <input-parameter-definition><name>note</name><class>java.lang.String</class></input-parameter-definition>
    <return-value-definition><name>total</name><value>#{order.total}</value></return-value-definition>
    <managed-bean>
      <managed-bean-name>order</managed-bean-name>
      <managed-bean-class>shop.Order</managed-bean-class>
      <managed-bean-scope>pageFlow</managed-bean-scope>
      <managed-property><property-name>qty</property-name><property-class>int</property-class><value>1</value></managed-property>
    </managed-bean>
    <something-else/>`)
  expect(flow).toMatchObject({
    defaultActivityId: 'edit',
    initializer: '#{order.open}',
    finalizer: '#{order.close}',
    inputParameters: [
      { name: 'id', valueExpression: '#{order.id}', required: true },
      { name: 'note', valueExpression: null, required: false },
    ],
    returnValues: [{ name: 'total', valueExpression: '#{order.total}' }],
    beanDefinitions: [
      {
        beanName: 'order',
        fqnClassname: 'shop.Order',
        scope: 'pageFlow',
        props: [{ name: 'qty', type: 'int', value: '1' }],
      },
    ],
  })
})

test.each([
  ['<view id="a"><page>a.zov</page></view>', { type: 'view', id: 'a', page: '/a.zov' }],
  ['<old:view id="a"><page>/b.zov</page><page>/a.zov</page></old:view>', { page: '/a.zov' }],
  ['<view id="a"><page/></view>', { page: null }],
  ['<view id="a"><page><![CDATA[a.zov]]></page></view>', { page: null }],
  [
    `<router id="a"><case><expression>#{x}</expression><outcome>yes</outcome></case>
      <case><outcome>never</outcome></case><default-outcome> no </default-outcome></router>`,
    {
      type: 'router',
      cases: [
        { expression: '#{x}', outcome: 'yes' },
        { expression: null, outcome: 'never' },
      ],
      defaultOutcome: ' no ',
    },
  ],
  [
    `<method-call id="a"><method>#{order.save}</method><return-value>#{order.id}</return-value>
      <parameter><class>int</class><value>#{order.qty}</value></parameter>
      <outcome><to-string/><fixed-outcome>unread</fixed-outcome></outcome></method-call>`,
    {
      type: 'method-call',
      method: '#{order.save}',
      returnValue: '#{order.id}',
      parameters: [{ type: 'int', valueExpression: '#{order.qty}' }],
      fixedOutcome: null,
      convertToString: true,
    },
  ],
  [
    '<task-flow-return id="a"><outcome><name>done</name><name>unread</name></outcome><outcome/></task-flow-return>',
    { type: 'task-flow-return', outcome: 'done' },
  ],
  [
    `<task-flow-call id="a"><task-flow-reference><document>flows/b.xml</document><id>b</id></task-flow-reference>
      <task-flow-reference/><input-parameter><name>id</name><value>#{order.id}</value></input-parameter>
      <input-parameter-map>#{order.all}</input-parameter-map><dynamic-task-flow-reference/>
      <return-value><name>total</name></return-value><before-listener>#{order.before}</before-listener>
      <after-listener>#{order.after}</after-listener></task-flow-call>`,
    {
      type: 'task-flow-call',
      taskFlowReference: 'flows/b.xml#b',
      dynamicTaskFlowReference: null,
      inputParameters: [{ name: 'id', valueExpression: '#{order.id}' }],
      inputParameterMap: '#{order.all}',
      returnValues: [{ name: 'total', valueExpression: null }],
      beforeListener: '#{order.before}',
      afterListener: '#{order.after}',
    },
  ],
  [
    '<task-flow-call id="a"><task-flow-reference><id>b</id></task-flow-reference></task-flow-call>',
    { taskFlowReference: 'b' },
  ],
])('%s', (element, activity) => {
  expect(parseActivity(element)).toMatchObject(activity)
})

test('the last activity with an id is used, and the cases of all rules for an activity are merged', () => {
  const { activities, controlFlowRules } = parse(`
    <view id="a"><page>first.zov</page></view><view id="b"/><view id="a"><page>last.zov</page></view>
    <control-flow-rule><from-activity-id>a</from-activity-id>
      <control-flow-case><from-outcome>next</from-outcome><if>#{x}</if><to-activity-id>b</to-activity-id>
        <transition>flip</transition></control-flow-case>
    </control-flow-rule>
    <control-flow-rule><from-activity-id>a</from-activity-id><control-flow-case/></control-flow-rule>`)
  expect([...activities.keys()]).toEqual(['a', 'b'])
  expect(activities.get('a')).toMatchObject({ page: '/last.zov' })
  expect([...controlFlowRules.keys()]).toEqual(['a'])
  expect(controlFlowRules.get('a')?.getControlFlowCase('next')).toEqual({
    outcome: 'next',
    guardCondition: '#{x}',
    targetActivityId: 'b',
    transition: 'flip',
  })
  expect(controlFlowRules.get('a')?.getControlFlowCase('other')).toEqual({
    outcome: null,
    guardCondition: null,
    targetActivityId: null,
    transition: 'slide',
  })
})

test('elements without a name are reported and left out', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  const { activities, controlFlowRules } = parse('<view/><control-flow-rule/><view id="a"/>')
  expect([...activities.keys()]).toEqual(['a'])
  expect(controlFlowRules.size).toBe(0)
  expect(log.mock.calls.flat()).toEqual([
    expect.stringContaining('flows/order.xml#order: ignoring a view without id'),
    expect.stringContaining('flows/order.xml#order: ignoring a control-flow-rule without from-activity-id'),
  ])
  log.mockRestore()
})
