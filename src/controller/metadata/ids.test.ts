import { expect, test } from 'vitest'
import { getActivityPath, getLogicalViewId, logicalViewIdToActivityId, TaskFlowId } from './ids.ts'

test('a reference to a task flow consists of its document and its id', () => {
  const id = TaskFlowId.parse('flows/order.xml#order#new')
  expect(id).toEqual(new TaskFlowId('flows/order.xml', 'order#new'))
  expect(String(id)).toBe('flows/order.xml#order#new')
  expect(TaskFlowId.parse('flows/order.xml')).toBeNull()
  expect(TaskFlowId.parse('#order')).toBeNull()
})

test.each([
  [new TaskFlowId('flows/order.xml', 'order'), 'flows/order.xml#order@edit', '/order/edit'],
  [null, '@edit', '/edit'],
])('a view id leads back to its activity', (flow, path, viewId) => {
  expect(getActivityPath(flow, 'edit')).toBe(path)
  expect(getLogicalViewId(flow, 'edit')).toBe(viewId)
  expect(logicalViewIdToActivityId(flow, viewId)).toBe('edit')
})

test('neither a view id of another flow nor an empty one has an activity', () => {
  const flow = new TaskFlowId('flows/order.xml', 'order')
  expect(logicalViewIdToActivityId(flow, '/orders/edit')).toBeNull()
  expect(logicalViewIdToActivityId(flow, '')).toBeNull()
  expect(logicalViewIdToActivityId(null, 'x')).toBeNull()
})
