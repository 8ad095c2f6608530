import { expect } from 'vitest'
import { openFeature, read, view } from './feature.ts'
import { createFinger, middleOf } from './finger.ts'
import { PHONE, test } from './harness.ts'

const [UPRIGHT, LYING] = [PHONE.viewport, { width: 844, height: 390 }]

const texts = Array.from({ length: 12 }, (_, at) => `<zov:inputText label="Line ${at}"/>`).join('')

test('the focused field stays visible when the keyboard appears and when the phone is turned', async ({
  phone,
}) => {
  await openFeature(phone, {
    files: {
      'pages/form.xml': view(`
        <zov:panelPage>
          ${texts}
          <zov:facet name="footer"><zov:commandButton text="Save"/></zov:facet>
        </zov:panelPage>`),
    },
    application: () => ({}),
  })
  const field = phone.getByLabel('Line 7')
  await field.tap()
  const isInSight = () =>
    field.evaluate(input => {
      const { left, top, bottom } = input.getBoundingClientRect()
      return [top, bottom].every(
        y => document.elementFromPoint(left + 5, (y + (top + bottom) / 2) / 2) === input,
      )
    })
  expect(await isInSight()).toBe(true)
  for (const size of [{ ...UPRIGHT, height: 400 }, UPRIGHT, LYING, { ...LYING, height: 220 }]) {
    await phone.setViewportSize(size)
    await expect.poll(isInSight, { message: JSON.stringify(size), timeout: 3000 }).toBe(true)
  }
})

test('a slider keeps its value when the phone is turned under the finger, and continues from there', async ({
  phone,
}) => {
  await openFeature(phone, {
    files: { 'pages/volume.xml': view('<zov:inputNumberSlider label="Volume" value="#{radio.volume}"/>') },
    application: () => ({ beans: { radio: { volume: 50 } } }),
  })
  const slider = phone.getByRole('slider')
  const value = async () => Number(await slider.getAttribute('aria-valuenow'))
  const finger = await createFinger(phone)
  const { x, y } = await middleOf(slider)
  await finger.press({ x, y })
  await finger.move({ x: x + 30, y })
  const before = await value()
  expect(before).toBeGreaterThan(50)
  await phone.setViewportSize(LYING)
  await finger.move({ x: x + 31, y })
  expect(await value()).toBe(before)
  await finger.move({ x: x + 150, y })
  expect(await value()).toBeGreaterThan(before)
  await finger.lift()
  await expect.poll(() => read(phone, '#{radio.volume}')).toBe(await value())
})
