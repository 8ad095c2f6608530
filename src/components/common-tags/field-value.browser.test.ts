import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { Collection, ValidationException } from '#container'
import { TavocContext } from '#controller'
import { addErrorHandler, addVariable, removeVariable } from '#el'
import { createBlock, registerRenderers } from '#page'
import { finger } from '../../page/gestures/test-support.ts'
import { errorHandlerImpl } from '../../page/messages/index.ts'
import { showPage } from '../../page/test-support.ts'
import '../converter/index.ts'
import '../input-date/index.ts'
import '../list-view/index.ts'
import '../selects/index.ts'
import './publish.ts'

const find = (selector: string) => document.querySelector<any>(selector)
const dismiss = async () => {
  await vi.waitFor(() => find('.zov-messages-btn').click())
  await vi.waitFor(() => expect(find('.zov-messages-text')).toBe(null))
}

// Throws because there is no configuration, but still creates the view history.
beforeAll(() => expect(() => TavocContext.initialize(vi.fn(), vi.fn())).toThrow())

registerRenderers('zov', { panel: node => createBlock('', ...node.renderSubNodes()) })

beforeEach(() => addErrorHandler(errorHandlerImpl))

test.for([
  ['text', '<zov:inputText label="Value" required="true" value="#{order.value}"/>', 'Ring twice', null],
  ['date', '<zov:inputDate label="Value" required="true" value="#{order.value}"/>', '2024-05-05', null],
] as const)(
  'a typed %s that the model has not stored is sent again, and blocks Save until then',
  async ([, field, typed, none]) => {
    addVariable('validationScope', {})
    removeVariable('order')
    const order = { value: none as string | null, save: vi.fn() }
    const container = await showPage(
      `<zov:validationGroup id="group">${field}</zov:validationGroup>
    <zov:commandButton id="save" text="Save" actionListener="#{order.save}">
      <zov:validationBehavior group="group"/>
    </zov:commandButton>`,
      { beans: { order } },
    )
    await vi.waitFor(() => expect(find('input')).not.toBe(null))
    container.failNext('setValue')
    find('input').focus()
    find('input').value = typed
    find('input').dispatchEvent(new Event('input'))
    find('input').blur()
    await dismiss()
    expect([find('input').value, order.value]).toEqual([typed, none])

    container.failNext('setValue', new Error('Still not'))
    find('#save').click()
    await vi.waitFor(() => expect(find('.zov-messages-text').textContent).toContain('Still not'))
    await dismiss()
    expect(order.save).not.toHaveBeenCalled()

    // Save does not react until its last attempt is finished, which may be after the message.
    await vi.waitFor(() => {
      if (!order.save.mock.calls.length) find('#save').click()
      expect(order.save).toHaveBeenCalledOnce()
    })
    expect(order.value).toContain(typed.slice(0, 7))
  },
)

test('resets a checkbox when the model rejects the change', async () => {
  removeVariable('order')
  const order = {
    get express() {
      return false
    },
    set express(_isWanted) {
      throw new Error('No van today')
    },
  }
  await showPage('<zov:selectBooleanCheckbox label="Express" value="#{order.express}"/>', {
    beans: { order },
  })
  await vi.waitFor(() => find('.checkbox').click())
  expect(find('.checkbox').ariaChecked).toBe('true')
  await dismiss()
  expect(find('.checkbox').ariaChecked).toBe('false')
})

test('shows the value that the model has kept in a row, whatever the user chose', async () => {
  removeVariable('order')
  const line = Object.defineProperties({ id: 'a' } as any, {
    isGift: { get: () => false, set() {}, enumerable: true },
    amount: { get: () => 10, set() {}, enumerable: true },
  })
  await showPage(
    `<zov:listView var="line" value="#{order.lines.collectionModel}">
      <zov:listItem>
        <zov:selectBooleanCheckbox value="#{line.isGift}"/><zov:inputText value="#{line.amount}"/>
      </zov:listItem>
    </zov:listView>`,
    { beans: { order: { lines: new Collection([line], { key: 'id' }) } } },
  )
  await vi.waitFor(() => find('.checkbox').click())
  expect(find('.checkbox').ariaChecked).toBe('true')
  await userEvent.fill(find('input'), '25')
  find('input').blur()
  await vi.waitFor(() =>
    expect([find('.checkbox').ariaChecked, find('input').value]).toEqual(['false', '10']),
  )
})

test.for([
  ['selectManyCheckbox', '.zov-selectItem', ['S']],
  ['selectOneRadio', '.zov-selectItem', 'S'],
  ['selectBooleanSwitch', '.switch', true],
] as const)('a press counts even if the %s is re-rendered meanwhile', async ([tag, pressed, chosen]) => {
  removeVariable('order')
  const order = { value: null, style: 'plain' }
  const container = await showPage(
    `<zov:${tag} styleClass="#{order.style}" value="#{order.value}"><zov:selectItem label="Small" value="S"/></zov:${tag}>`,
    { beans: { order } },
  )
  await vi.waitFor(() => expect(find(pressed)).not.toBe(null))
  await finger.press(find(pressed))
  container.write('#{order.style}', 'bold')
  await vi.waitFor(() => expect(find('.bold')).not.toBe(null))
  await finger.lift()
  await vi.waitFor(() => expect(order.value).toEqual(chosen))
})

test('blocks Save while a row has an invalid amount, whether it came from the model or the user', async () => {
  addVariable('validationScope', {})
  removeVariable('order')
  let amount = 50
  const line = {
    id: 'a',
    get amount() {
      return amount
    },
    set amount(value) {
      if (Number(value) > 10) throw new ValidationException('At most 10')
      amount = value
    },
  }
  const order = { lines: new Collection([line], { key: 'id' }), save: vi.fn() }
  const container = await showPage(
    `<zov:validationGroup id="group">
      <zov:listView var="line" value="#{order.lines.collectionModel}">
        <zov:listItem><zov:inputText value="#{line.amount}"/></zov:listItem>
      </zov:listView>
    </zov:validationGroup>
    <zov:commandButton id="save" text="Save" actionListener="#{order.save}">
      <zov:validationBehavior group="group"/>
    </zov:commandButton>`,
    { beans: { order } },
  )
  await vi.waitFor(() => expect(find('input')).not.toBe(null))
  find('#save').click()
  await dismiss()
  for (const [typed, times] of [
    ['11', 0],
    ['9', 1],
  ] as const) {
    find('input').select()
    await userEvent.keyboard(typed)
    find('input').blur()
    if (times === 0) await dismiss()
    find('#save').click()
    if (times === 0) await dismiss()
    await vi.waitFor(() => expect(order.save).toHaveBeenCalledTimes(times))
  }
  expect(amount).toBe('9')

  // The model reports the first of two quick edits after it has rejected the second.
  container.delay = 200
  for (const typed of ['8', '12']) {
    find('input').select()
    await userEvent.keyboard(typed)
    find('input').blur()
  }
  await dismiss()
  expect([find('input').value, amount]).toEqual(['12', '8'])
})

test('discards a rejected text when its row in a plain list moves', async () => {
  removeVariable('order')
  const line = {
    name: 'Tea',
    get amount() {
      return '1'
    },
    set amount(_value) {
      throw new ValidationException('At most 10')
    },
  }
  const order = { lines: [line] }
  const container = await showPage(
    '<zov:iterator var="line" value="#{order.lines}"><zov:inputText value="#{line.amount}"/></zov:iterator>',
    { beans: { order } },
  )
  await vi.waitFor(() => expect(find('input')).not.toBe(null))
  find('input').focus()
  await userEvent.keyboard('{End}1')
  find('input').blur()
  await dismiss()
  expect(find('input').value).toBe('11')
  container.change(() => (order.lines = [{ name: 'Rope', amount: '5' }, line]))
  const shown = () => Array.from(document.querySelectorAll('input'), input => input.value)
  await vi.waitFor(() => expect(shown()).toEqual(['5', '1']))
})

/** Appends text to the existing field, and keeps the focus there. */
const type = async (text: string) => {
  await vi.waitFor(() => expect(find('input')).not.toBe(null))
  find('input').focus()
  await userEvent.keyboard(`{End}${text}`)
}

const FIELD = 'label="Remark" value="#{line.remark}"'
const inRow = (attributes: string, value = 'order.lines') =>
  `<zov:iterator var="line" value="#{${value}}"><zov:inputText ${FIELD} ${attributes}/></zov:iterator>`

test.for([
  ['is hidden', '<zov:inputText value="#{order.lines[0].remark}" rendered="#{order.isOpen}"/>'],
  ['is hidden in its row', inRow('rendered="#{order.isOpen}"')],
  ['is hidden with the list around', `<zov:panel rendered="#{order.isOpen}">${inRow('')}</zov:panel>`],
  ['is disabled', inRow('disabled="#{!order.isOpen}"')],
  ['can only be read', inRow('readOnly="#{!order.isOpen}"')],
  ['is hidden by a method', inRow('rendered="#{order.accepts()}" hintText="#{order.isOpen}"')],
  ['is disabled by a method', inRow('disabled="#{!order.accepts()}" hintText="#{order.isOpen}"')],
] as const)('what the user is typing is stored when the field %s', async ([, content]) => {
  removeVariable('order')
  const order = { isOpen: true, accepts: () => order.isOpen, lines: [{ remark: 'Ring' }] }
  const container = await showPage(content, { beans: { order } })
  await type(' twice')
  container.change(() => (order.isOpen = false))
  await vi.waitFor(() => expect(order.lines[0]!.remark).toBe('Ring twice'))
  await vi.waitFor(() => expect(find('input:enabled')).toBe(null))
  if (find('input')) expect(find('input').value).toBe('Ring twice')
  expect(find('.zov-messages-text')).toBe(null)
})

test.for([
  ['locks the field', '<zov:inputText value="#{order.remark}" disabled="#{order.isLocked(order.status)}"/>'],
  [
    'hides the rows around it',
    `<zov:iterator var="line" value="#{order.lines}" rendered="#{not order.isLocked(order.status)}">
      <zov:inputText value="#{order.remark}"/>
    </zov:iterator>`,
  ],
])(
  'what the user is typing is stored before a method %s while the model keeps changing',
  async ([, field]) => {
    removeVariable('order')
    const isLocked = (status: string) => status !== 'open'
    const order = { remark: 'Ring', lines: ['A'], status: 'open', count: 0, isLocked }
    const container = await showPage(`${field}<zov:outputText value="#{order.count}"/>`, { beans: { order } })
    await type(' twice')
    container.lag = () => 100
    container.change(() => (order.status = 'sent'))
    await new Promise(resolve => setTimeout(resolve, 30))
    container.change(() => order.count++)
    await vi.waitFor(() => expect(find('input:enabled')).toBe(null))
    expect(order.remark).toBe('Ring twice')
  },
)

test('what the user is typing is stored if a switch in a row, which is still being processed, locks the field', async () => {
  removeVariable('order')
  const order = { remark: 'Ring', status: 'open', lines: [{ isSent: false }], check: vi.fn() }
  const container = await showPage(
    `<zov:inputText value="#{order.remark}" disabled="#{order.status == 'sent'}"/>
    <zov:iterator var="line" value="#{order.lines}">
      <zov:selectBooleanSwitch value="#{line.isSent}" valueChangeListener="#{order.check}"/>
    </zov:iterator>`,
    { beans: { order } },
  )
  await vi.waitFor(() => expect(find('.switch')).not.toBe(null))
  container.lag = () => 300
  find('.switch').click()
  await type(' twice')
  container.change(() => (order.status = 'sent'))
  await vi.waitFor(() => expect(find('input').disabled).toBe(true))
  await vi.waitFor(() => expect(order.remark).toBe('Ring twice'))
})

test('does not move unsent text to another row when its row is removed, and notifies the user', async () => {
  removeVariable('order')
  const order = { lines: [{ remark: 'Ring' }, { remark: 'Knock' }] }
  const container = await showPage(inRow(''), { beans: { order } })
  await type(' twice')
  container.change(() => (order.lines = [{ remark: 'Knock' }]))
  await vi.waitFor(() => expect(find('.zov-messages-text').textContent).toContain('Remark: Your last entry'))
  await dismiss()
  expect(order.lines).toEqual([{ remark: 'Knock' }])
  expect(find('input').value).toBe('Knock')
})

test('keeps the precise value in the model when the user undoes an edit', async () => {
  removeVariable('order')
  const order = { price: 12.3456, listen: vi.fn() }
  const container = await showPage(
    `<zov:inputText value="#{order.price}" valueChangeListener="#{order.listen}">
      <zov:convertNumber maxFractionDigits="2"/>
    </zov:inputText>`,
    { beans: { order } },
  )
  await type('1{Backspace}')
  container.change(() => (order.price = 12.361))
  find('input').blur()
  await vi.waitFor(() => expect(find('input').value).toBe('12.36'))
  expect(order.price).toBe(12.361)
  expect(order.listen).not.toHaveBeenCalled()
})

test.for([
  ['{Delete}', 234.5],
  ['{ArrowRight}{ArrowRight}{ArrowRight}0', 12034.5],
  ['{End}{Backspace}{Backspace}{Backspace}', 123],
  ['{ArrowRight}{ArrowRight}{Delete}{Delete}{Delete}', 1.5],
  ['{End}0{Backspace}', 1234.504],
  ['{End},5', 1234.504], // ambiguous, so it is rejected
])('the separators of a number do not stop the user from typing %s', async ([keys, stored]) => {
  removeVariable('order')
  const order = { price: 1234.504 }
  await showPage(
    '<zov:inputText value="#{order.price}"><zov:convertNumber maxFractionDigits="2"/></zov:inputText>',
    { beans: { order } },
  )
  await vi.waitFor(() => expect(find('input').value).toBe('1,234.5'))
  find('input').focus()
  find('input').setSelectionRange(0, 0)
  await userEvent.keyboard(keys as string)
  find('input').blur()
  await vi.waitFor(() => expect(order.price).toBe(stored))
  if (String(keys).includes(',')) await dismiss()
  expect(find('.zov-messages-text')).toBe(null)
})

test('separators do not count towards the maximum length', async () => {
  removeVariable('order')
  const order = { amount: 123_456 }
  await showPage(
    '<zov:inputText value="#{order.amount}" maximumLength="7"><zov:convertNumber/></zov:inputText>',
    { beans: { order } },
  )
  await type('789')
  expect(find('input').value).toBe('123,4567')
  find('input').blur()
  await vi.waitFor(() => expect(find('input').value).toBe('1,234,567'))
  await type('{Backspace}89')
  expect(find('input').value).toBe('1,234,568')
})

/** Enters a text in place of the selected one, as on-screen keyboards do. They replace a word with each letter. */
const compose = (text: string) =>
  (cdp() as any).send('Input.imeSetComposition', {
    text,
    selectionStart: text.length,
    selectionEnd: text.length,
  })

const typeAnew = async () => {
  for (const text of ['2', '2,', '2,5']) await compose(text)
}

const paste = async (text: string) => {
  Object.assign(find('#source'), { value: text }).select()
  await userEvent.copy()
  find('input').select()
  await userEvent.paste()
}

test.for<[name: string, edit: () => unknown, stored: number, isRerendered?: boolean]>([
  ['changed digits', () => compose('1,5000'), 15_000],
  ['a typed text', typeAnew, 1500],
  ['a typed text after a re-render', typeAnew, 1500, true],
  ['a filled-in text', () => userEvent.fill(find('input'), '1,5'), 1500],
  ['a pasted text', () => paste('1,5'), 1500],
])('tells separators of the user from those of the field: %s', async ([, edit, stored, isRerendered]) => {
  removeVariable('order')
  const order = { price: 1500, unit: 'net' }
  const container = await showPage(
    `<zov:inputText value="#{order.price}" hintText="#{order.unit}"><zov:convertNumber/></zov:inputText>
    <zov:verbatim><![CDATA[<input id="source">]]></zov:verbatim>`,
    { beans: { order } },
  )
  await vi.waitFor(() => expect(find('input').value).toBe('1,500'))
  find('input').select()
  await edit()
  if (isRerendered) {
    container.change(() => (order.unit = 'gross'))
    await vi.waitFor(() => expect(find('input').placeholder).toBe('gross'))
  }
  find('input').blur()
  // The user is told that the others are ambiguous.
  if (stored === 1500) await dismiss()
  await vi.waitFor(() => expect(order.price).toBe(stored))
})

test('does not notify listeners of a value that the model rejects', async () => {
  removeVariable('order')
  const order = {
    listen: vi.fn(),
    get amount() {
      return '1'
    },
    set amount(_value) {
      throw new ValidationException('At most 10')
    },
  }
  await showPage('<zov:inputText value="#{order.amount}" valueChangeListener="#{order.listen}"/>', {
    beans: { order },
  })
  await type('1')
  find('input').blur()
  await dismiss()
  expect(order.listen).not.toHaveBeenCalled()
})
