import { expect, test, vi } from 'vitest'
import { KroXmlNode } from '../browser/xml.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroPoint } from '../draw/values.ts'
import { KroContextMenuHandler } from './context-menu.ts'
import { KroCustomTooltip } from './custom-tooltip.ts'
import { KroContextMenuTooltipItem, KroCustomTooltipItem } from './custom-tooltip-items.ts'
import { layOutTooltip, outlineWithPointer } from './custom-tooltip-layout.ts'

const node = (attributes: Record<string, string>, ...children: KroXmlNode[]) =>
  Object.assign(new KroXmlNode(), {
    getAttribute: (name: string) => attributes[name],
    getChildNodes: () => children,
  })

const items = node(
  {},
  node({ t: 'Open', id: 'open' }),
  node({ t: 'Details', d: 'details', tf: '_blank', sb: 'true' }),
  node({ t: 'Delete', id: 'delete', di: 'true', sb: '' }),
)

function menus(): KroContextMenuHandler {
  const { context } = testContext()
  Object.assign(context.getImplFactory(), { newContextMenuHandler: () => undefined })
  const handler = new KroContextMenuHandler(context)
  handler.add(node({ t: 'contextMenu' }, node({ i: '0' }), node({}), items))
  handler.add(node({ t: 'contextMenu' }, node({ i: '2,1,7,2' }), node({ i: '1' }), items))
  handler.add(node({ t: 'bodyContextMenu' }, node({ i: '1' }), node({ i: '0' }), items))
  return handler
}

test.each([
  ['contextMenu', undefined, ['Open']],
  ['contextMenu', 1, ['Details']],
  ['contextMenu', 'popupMenu', undefined],
  ['bodyContextMenu', 1, ['Details']],
  ['multiSelectContextMenu', undefined, undefined],
])('the %s %s has the items that its document lists', (type, id, expected) => {
  expect(
    menus()
      .getMenuItems(type, id)
      ?.map(item => item.getText()),
  ).toEqual(expected)
})

test('a panel has room for its text, its actions and its pointer', () => {
  const text = layOutTooltip({ w: 60, h: 14 }, [])
  expect(text).toMatchObject({ panel: { w: 70, h: 24 }, display: { w: 72, h: 26 }, inset: 5 })
  const menu = layOutTooltip(undefined, [
    { w: 40, h: 13 },
    { w: 50, h: 13 },
  ])
  expect(menu).toMatchObject({ panel: { w: 91, h: 46 }, display: { w: 93, h: 48 } })
  expect(menu.rows.map(row => row.y)).toEqual([7.5, 25.5])

  const left = layOutTooltip({ w: 57, h: 17 }, [], new KroPoint(-15, 60))
  expect(left).toMatchObject({ panel: { w: 80, h: 40 }, display: { w: 98, h: 63 }, offset: { x: 16.5 } })
  const right = layOutTooltip({ w: 57, h: 17 }, [], new KroPoint(95, 10))
  expect(right).toMatchObject({ display: { w: 95, h: 43 }, offset: { x: 1.5 } })
  expect(outlineWithPointer({ w: 80, h: 18 }, new KroPoint(95, 10))).toContain('L80,9L95,10L80,15')
})

test('actions run after the tap is over, and receive what the popup was opened for', () => {
  vi.useFakeTimers()
  const { context } = testContext()
  const [listener, owner] = [vi.fn(), {}]
  const target = new KroCustomTooltip(context)
  const [item] = menus().getMenuItems('contextMenu')!
  new KroCustomTooltipItem(context, 'clear', 'Clear', listener, owner).FireActionTooltipItem(target)
  new KroContextMenuTooltipItem(context, 'item0', listener, owner, item).FireActionTooltipItem(target)
  expect(listener).not.toHaveBeenCalled()
  vi.runAllTimers()
  expect(listener.mock.calls).toEqual([
    [{ targetObj: target, menuItem: undefined }],
    [{ targetObj: target, menuItem: item }],
  ])
  vi.useRealTimers()
})
