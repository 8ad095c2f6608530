import { expect, test } from 'vitest'
import { KroHtmlContextMenuHandler } from '../back-end/context-menu.ts'
import { KroEventDispatcher } from '../browser/event-dispatcher.ts'
import { KroXmlNode } from '../browser/xml.ts'
import { KroObj } from '../core/obj.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroRectangle } from '../draw/values.ts'
import {
  KroCategoryRolloverEvent,
  KroSelectionEvent,
  KroShowPopupEvent,
  KroValueChangeEvent,
  KroZoomEvent,
} from './component-events.ts'

test('an event keeps the values it was given, and the first value of each parameter', () => {
  const ids = ['a', 'b']
  const selection = new KroSelectionEvent(ids)
  selection.addParam('clientId', 'map')
  selection.addParam('clientId', 'other')
  expect([selection.getType(), selection.getSelection()]).toEqual(['selection', ids])
  expect(selection.getSelection()).toBe(ids)
  expect([selection.getParamValue('clientId'), selection.getParamValue('missing')]).toEqual([
    'map',
    undefined,
  ])
  expect(new KroCategoryRolloverEvent(KroCategoryRolloverEvent.TYPE_OUT, 'x').getType()).toBe(
    'categoryRollOut',
  )
  expect(new KroShowPopupEvent().getLauncherBounds()).toBeUndefined()
})

test('scripts can derive their own events', () => {
  class Reset extends KroValueChangeEvent {
    constructor(oldValue?: number) {
      super()
      if (new.target === Reset) this.Init(oldValue, 0)
    }
  }
  function Increase(this: KroValueChangeEvent, by: number) {
    this.Init(1, 1 + by)
  }
  KroObj.createSubclass(Increase, KroValueChangeEvent, 'Increase')
  const events = [new Reset(5), new (Increase as unknown as new (by: number) => KroValueChangeEvent)(2)]
  expect(events.map(event => [event.getType(), event.getOldValue(), event.getNewValue()])).toEqual([
    ['valueChange', 5, 0],
    ['valueChange', 1, 3],
  ])
})

test('a listener replaces the bounds that a zoom is about to fit', () => {
  const stage = testContext().context.getStage()
  const bounds = new KroRectangle(1, 2, 3, 4)
  stage.addEventListener(KroZoomEvent.TYPE, (event: KroZoomEvent) => event.setZoomToFitBounds(bounds))
  const event = new KroZoomEvent(KroZoomEvent.SUBTYPE_ZOOM_TO_FIT, 1, 2, undefined, new KroRectangle())
  stage.FireListener(event)
  expect(event.getZoomToFitBounds()).toBe(bounds)
})

test('the page callback is called on its object, with the event and the component', () => {
  const heard: unknown[] = []
  function callback(this: unknown, ...args: unknown[]) {
    heard.push([this, ...args])
  }
  const [page, chart, event] = [{}, {}, new KroSelectionEvent()]
  KroEventDispatcher.dispatchEvent(callback, page, chart, event)
  KroEventDispatcher.dispatchEvent(callback, undefined, undefined, event)
  KroEventDispatcher.dispatchEvent(undefined, page, chart, event)
  expect(heard).toEqual([
    [page, event, chart],
    [undefined, event, undefined],
  ])
})

test('the first menu definition of a type is used', () => {
  const definition = (t: string, id: string) =>
    Object.assign(new KroXmlNode(), { getAttribute: (name: string) => ({ t, id })[name] })
  const definitions = [
    definition('bodyContextMenu', 'm0'),
    definition('contextMenu', 'm1'),
    definition('contextMenu', 'm2'),
  ]
  const native = { getNativeEvent: () => undefined }
  const handler = new KroHtmlContextMenuHandler()
  expect(handler.getMenuEvent(definitions, native, 'contextMenu', 'm2')!.getMenuId()).toBe('m1')
  expect(handler.getMenuEvent(definitions, native, 'multiSelectContextMenu')).toBeUndefined()
})
