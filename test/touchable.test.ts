import { expect } from 'vitest'
import { createFinger, middleOf } from './finger.ts'
import { test } from './harness.ts'
import { expectNothingLeft } from './memory.ts'

declare const KroSvgUtils: any
declare const KroSvgContext: any
declare const KroContainer: any
declare const KroMarker: any
declare const KroSolidFill: any
declare const KroEventManager: any
declare const KroSelectionHandler: any

test('the pictures of the sample respond to a finger', async ({ phone }) => {
  await phone.goto('drawing.html')
  const finger = await createFinger(phone)
  const picture = phone.locator('article', { hasText: 'Menus, and popups' }).locator('svg')
  const menu = phone.locator('.QrxKROContextMenuPopup')
  const openMenu = async () => {
    await picture.scrollIntoViewIfNeeded()
    await finger.press(await middleOf(picture.locator('text + *')))
    await phone.locator('.QrxKROTooltipPopup', { hasText: 'Lift the finger' }).waitFor()
    await finger.lift()
    await menu.getByText('Open').waitFor()
  }
  await openMenu()
  await phone.setViewportSize({ width: 844, height: 390 })
  await menu.waitFor({ state: 'hidden' })
  await openMenu()
  await finger.press(await middleOf(menu.getByText('Open')))
  await finger.lift()
  await expect.poll(() => picture.locator('text').textContent()).toBe('Chosen: open')
  expect(await menu.isVisible()).toBe(false)
})

test('a component that is made, tapped and destroyed leaves nothing behind', async ({ phone }) => {
  await phone.goto('drawing.html')
  await phone.evaluate(() => {
    document.body.replaceChildren(KroSvgUtils.createSvgDocument())
    const root = document.querySelector('svg')!
    const context = new KroSvgContext(root, 'chart')
    const draw = () => {
      const component = new KroContainer(context)
      context.getStage().addChild(component)
      const events = new KroEventManager(context, () => {})
      events.setSelectionHandler(new KroSelectionHandler('m'))
      events.addListeners(component)
      for (const id of ['A', 'B']) {
        const marker = new KroMarker(context, KroMarker.CIRCLE, 0, 0, 40, 40, id)
        marker.setFill(new KroSolidFill('red'))
        marker.setSelectable(true)
        marker.getDatatip = () => id
        component.addChild(marker)
        events.associate(marker, marker)
      }
      const target = root.querySelector('#B')!
      for (const type of ['touchstart', 'touchend', 'touchstart', 'touchend']) {
        const touch = new Touch({ identifier: 0, target, clientX: 20, clientY: 20 })
        const touches = type === 'touchstart' ? [touch] : []
        target.dispatchEvent(new TouchEvent(type, { bubbles: true, touches, changedTouches: [touch] }))
      }
      events.destroy()
      component.destroy()
      context.getStage().removeChild(component)
    }
    Object.assign(window, { draw })
  })
  await expectNothingLeft(phone, 900)
  expect(await phone.locator('body > *').count()).toBeLessThan(5)
})
