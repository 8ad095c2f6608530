import { expect, test } from 'vitest'
import { standInFor } from '../core/test-stand-in.ts'
import { KroContainer } from '../display/container.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroHtmlKeyboardListenerUtils } from './keyboard.ts'

test('a key event reaches every object of the drawings within the host, except for removed ones', () => {
  const wrapEvent = { newEvent: ({ type }: Event) => ({ type }) }
  standInFor('KroSvgEventFactory', wrapEvent)
  const host = document.createElement('div')
  document.body.append(host)
  host.addEventListener('keydown', KroHtmlKeyboardListenerUtils.getListener(false))
  host.addEventListener('keydown', KroHtmlKeyboardListenerUtils.getListener(true), true)

  const heard: string[] = []
  const objects: KroContainer[] = []
  const draw = (name: string) => {
    const { context } = testContext(name)
    context._root = document.createElement('svg')
    host.append(context._root)
    for (const id of ['1', '2']) {
      const obj = new KroContainer(context, id)
      objects.push(obj)
      obj.addEventListener('keydown', () => heard.push(name + id))
      obj.addEventListener('keydown', () => heard.push(`${name}${id} capture`), true)
      KroHtmlKeyboardListenerUtils.addTarget(host, { getObj: () => obj })
    }
    return context._root
  }
  const press = () => {
    heard.length = 0
    host.focus()
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true }))
    return heard
  }

  const first = draw('a')
  expect(press()).toEqual(['a1 capture', 'a2 capture', 'a1', 'a2'])
  objects[0]!.destroy()
  expect(press()).toEqual(['a2 capture', 'a2'])
  first.remove()
  draw('b')
  expect(press()).toEqual(['b1 capture', 'b2 capture', 'b1', 'b2'])
  host.remove()
})
