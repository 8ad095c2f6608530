import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { type Container, ValidationException } from '#container'
import { TavocContext } from '#controller'
import { addErrorHandler, addVariable, removeVariable } from '#el'
import { invokeEl, registerInputValue, registerRenderers, setElValue, type ZovNode } from '../index.ts'
import { errorHandlerImpl } from '../messages/index.ts'
import { showPage } from '../test-support.ts'
import { validate } from './index.ts'

const block = (node: ZovNode) => {
  const root = document.createElement('div')
  root.append(...node.renderSubNodes())
  return root
}

/** A bean whose property refuses every value, with a message of the given severity. */
class Refusing {
  price = 1
  readonly severity: string
  constructor(severity: string) {
    this.severity = severity
  }
  get amount(): number {
    return this.price
  }
  set amount(_value: number) {
    this.check()
  }
  check(): void {
    throw new ValidationException(`${this.severity} of the amount`, this.severity)
  }
}

let container: Container
const messages = () => Array.from(document.querySelectorAll('.zov-messages-text'), text => text.textContent)
const save = () => document.getElementById('save')!
const settle = () =>
  new Promise(resolve =>
    validate(save())
      .done(() => resolve('acts'))
      .fail(() => resolve('stays')),
  )

beforeAll(() => {
  // This fails without a configuration, but it sets up the view history.
  expect(() => TavocContext.initialize(vi.fn(), vi.fn())).toThrow()
})

beforeEach(() => {
  addErrorHandler(errorHandlerImpl)
  registerRenderers('zov', {
    page: block,
    panel: block,
    popup: block,
    save: block,
    field: {
      createChildrenNodes(node) {
        registerInputValue(node, 'value')
        return false
      },
      create: block,
    },
  })
})

async function show(group: string, beans: Record<string, unknown> = {}, attributes = ''): Promise<void> {
  document.querySelector<HTMLElement>('.zov-messages-btn')?.click()
  // Removes what earlier tests have cached.
  addVariable('validationScope', {})
  removeVariable('order')
  const command = '<zov:save id="save"><zov:validationBehavior group="group"/></zov:save>'
  const content = `<zov:validationGroup id="group" ${attributes}>${group}</zov:validationGroup>${command}`
  container = await showPage(content, { beans })
}

const amount = '<zov:field id="amount" value="#{order.amount}"/>'

test.each([
  ['FATAL', 'stays', ['FATAL of the amount']],
  ['ERROR', 'stays', ['ERROR of the amount']],
  ['WARNING', 'acts', []],
])('validates a value that was never entered: %s', async (severity, outcome, shown) => {
  await show(amount, { order: new Refusing(severity) })
  expect([await settle(), messages()]).toEqual([outcome, shown])
})

test.each([
  ['empty', 'value=""', 'stays'],
  ['zero', 'value="0"', 'acts'],
  ['invisible', 'value="" visible="false"', 'acts'],
  ['not rendered', 'value="" rendered="false"', 'acts'],
])('validates a required control that is %s', async (_state, attributes, outcome) => {
  await show(`<zov:field id="field" required="true" ${attributes}/>`)
  expect(await settle()).toBe(outcome)
})

test('marks a control that the user has to change until they do', async () => {
  await show('<zov:field id="field" required="true" value=""/><zov:field value="1"/>')
  const input = document.getElementById('field')!.appendChild(document.createElement('input'))
  const marked = () => Array.from(document.querySelectorAll('.zov-failing'), ({ id }) => id)
  await settle()
  expect([marked(), input.ariaInvalid]).toEqual([['field'], 'true'])
  input.dispatchEvent(new Event('input', { bubbles: true }))
  expect([marked(), input.ariaInvalid]).toEqual([[], null])
})

test('validates a group even if it is re-rendered meanwhile', async () => {
  const order = { name: '', hasMore: false }
  const more = '<zov:panel rendered="#{order.hasMore}"/>'
  await show(`${more}<zov:field label="Name" required="true" value="#{order.name}"/>`, { order })
  for (const delay of [0, 10, 20, 30, 40]) {
    container.delay = 20
    const settled = settle()
    await new Promise(resolve => setTimeout(resolve, delay))
    container.write('#{order.hasMore}', !order.hasMore)
    expect(await settled).toBe('stays')
    expect(messages()).toEqual(['Name: You must enter a value.'])
    document.querySelector<HTMLElement>('.zov-messages-btn')!.click()
  }
})

test('ignores controls inside hidden components', async () => {
  const empty = '<zov:field required="true" value=""/>'
  await show(`<zov:panel visible="false">${empty}</zov:panel><zov:popup>${empty}</zov:popup>`)
  expect(await settle()).toBe('acts')
  await show(empty, {}, 'visible="false"')
  expect(await settle()).toBe('acts')
})

test('does not overwrite a value that cannot be read', async () => {
  const order = {
    get amount() {
      throw new Error('no connection')
    },
    set amount(_value: unknown) {},
  }
  await show(amount, { order })
  container.write('#{validationScope.unsetList}', ['#{order.amount}'])
  await settle()
  expect(container.requests.filter(({ method }) => method === 'setValue')).toEqual([])
})

test('does not validate a command again while it is being validated', async () => {
  await show('<zov:field id="field" label="Name" required="true" value=""/>')
  container.delay = 50
  expect(await Promise.all([settle(), settle()])).toEqual(['stays', 'stays'])
  expect(messages()).toEqual(['Name: You must enter a value.'])
})

test.each([
  ['a value outside the groups', () => setElValue({ name: '#{order.amount}', value: 5 })],
  ['a listener', () => invokeEl('#{order.check}', [])],
])('also shows what is refused meanwhile: %s', async (_what, ask) => {
  await show('<zov:field id="name" value="#{customer.name}"/>', {
    customer: { name: 'Ada' },
    order: new Refusing('ERROR'),
  })
  container.delay = 50
  ask()
  expect([await settle(), messages()]).toEqual(['acts', ['ERROR of the amount']])
})
