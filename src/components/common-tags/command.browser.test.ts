import { beforeAll, expect, test } from 'vitest'
import { addErrorHandler, removeVariable } from '#el'
import { errorHandlerImpl, modes } from '#page'
import { showPage } from '../../page/test-support.ts'
import './publish.ts'

beforeAll(() => addErrorHandler(errorHandlerImpl))

const REFUSAL = { '.type': 'quorix.tavoqv.framework.exception.TavoException', '.exception': true }

test.for([
  ['a method', '<zov:actionListener binding="#{shop.fail}"/>', ['Sold out.']],
  [
    'a method that answers with the exception',
    '<zov:actionListener binding="#{shop.refuse}"/>',
    ['Refused.'],
  ],
  [
    'one of several listeners',
    '<zov:actionListener binding="#{shop.fail}"/><zov:actionListener binding="#{shop.note}"/>',
    ['Sold out.'],
  ],
  ['a value to be written', '<zov:setPropertyListener from="#{shop.name}" to="#{shop.fixed}"/>', ['Fixed.']],
  ['a value to be read', '<zov:setPropertyListener from="#{shop.secret}" to="#{shop.name}"/>', ['Secret.']],
  [
    'an expression that names no value',
    '<zov:setPropertyListener from="#{shop.name}" to="#{1 + 1}"/>',
    ['This action is not possible right now.'],
  ],
] as const)('a command does not navigate when this fails: %s', async ([, listeners, told]) => {
  removeVariable('shop')
  const calls: string[] = []
  const shop = {
    name: 'Finch',
    note: () => calls.push('noted'),
    leave: () => void calls.push('left'),
    fail() {
      throw new Error('Sold out.')
    },
    refuse: () => ({ ...REFUSAL, message: 'Refused.' }),
    get fixed() {
      return ''
    },
    set fixed(_value: string) {
      throw new Error('Fixed.')
    },
    get secret() {
      throw new Error('Secret.')
    },
  }
  const content = `actionListener="#{shop.note}" action="#{shop.leave}">${listeners}`
  await showPage(
    `<zov:commandButton id="button" ${content}</zov:commandButton>
    <zov:commandLink id="link" ${content}</zov:commandLink>`,
    { beans: { shop } },
  )
  for (const [id, isBatch] of [
    ['button', false],
    ['link', false],
    ['button', true],
  ] as const) {
    modes.useBatchProcessing = isBatch
    calls.length = 0
    document.getElementById(id)!.click()
    const messages = () =>
      [...document.querySelectorAll('.zov-messages-item')].map(({ textContent }) => textContent)
    await expect.poll(messages).toEqual(told)
    await expect.poll(() => document.body.ariaBusy).toBeNull()
    expect(calls).not.toContain('left')
    // If setting a property fails, the methods that may depend on it are not called.
    expect(calls.includes('noted')).toBe(!listeners.includes('setPropertyListener'))
    document.querySelector<HTMLElement>('.zov-messages-btn')?.click()
  }
})
