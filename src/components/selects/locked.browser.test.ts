import { expect, test } from 'vitest'
import { removeVariable } from '#el'
import { finger } from '../../page/gestures/test-support.ts'
import { showPage } from '../../page/test-support.ts'
import './index.ts'

test.for(['selectBooleanCheckbox', 'selectOneRadio', 'selectManyCheckbox'])(
  '%s does not change if the model disables it during the press',
  async tag => {
    removeVariable('order')
    const order = { drink: null, isClosed: false }
    const container = await showPage(
      `<zov:${tag} label="Drink" value="#{order.drink}" disabled="#{order.isClosed}">
        <zov:selectItem label="Tea" value="T"/>
      </zov:${tag}>`,
      { beans: { order } },
    )
    const find = (selector: string) => document.querySelector(selector)!
    await finger.press(find('.zov-selectItem, .checkbox'))
    container.write('#{order.isClosed}', true)
    await expect.poll(() => find('.field').className).toContain('zov-disabled')
    await finger.lift()
    // The next request is only answered after any earlier one.
    container.write('#{order.isClosed}', false)
    await expect.poll(() => find('.field').className).not.toContain('zov-disabled')
    expect(order.drink).toBe(null)
    expect(container.requests.filter(({ method }) => method === 'setValue')).toEqual([])
  },
)
