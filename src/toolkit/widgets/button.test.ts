import { expect, test } from 'vitest'
import { KroRect } from '../display/shapes.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroButton } from './button.ts'

test('the look of a button follows the mouse while the button is enabled', () => {
  const { context } = testContext()
  const looks = [1, 2, 3].map(() => new KroRect(context))
  const button = new KroButton(context, ...looks)
  const shown = () => looks.findIndex(look => look.getAlpha() === 1)
  const after = (type: string) => {
    button.FireListener({ type })
    return shown()
  }
  expect([shown(), ...['mouseover', 'mousedown', 'mouseup', 'mouseout'].map(after)]).toEqual([0, 1, 2, 1, 0])
  after('mouseover')
  button.setEnabled(false)
  expect(after('mousedown')).toBe(1)
  button.setUpState(new KroRect(context))
  expect([button.contains(looks[0]!), button.getNumChildren()]).toEqual([false, 3])
})
