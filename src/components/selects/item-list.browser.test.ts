import { expect, test, vi } from 'vitest'
import { removeVariable } from '#el'
import { showPage } from '../../page/test-support.ts'
import { Form, showSelect } from './test-support.ts'

async function showLabels(items: unknown, content?: string): Promise<(string | null)[]> {
  const root = await showSelect('selectOneRadio', new Form({ value: null, items }), '', content)
  return [...root.querySelectorAll('.radio')].map(radio => radio.textContent)
}

test.for<[string, unknown, string[]]>([
  ['a list', [{ label: 'B', value: 1 }, { label: 'A' }, { label: '' }, null], ['B', 'A']],
  ['a record', { '.type': 'Sizes', Red: 'R', Blue: 'B' }, ['Red', 'Blue']],
  ['labels with a full stop', { '.5 litres': 0.5, '1 litre': 1 }, ['.5 litres', '1 litre']],
  ['a text', 'Red', []],
  ['nothing', null, []],
])('%s makes items', async ([, items, labels]) => {
  expect(await showLabels(items)).toEqual(labels)
})

test('single items and lists are in document order, without those that are not rendered', async () => {
  const content = `
    <zov:selectItem label="None"/>
    <zov:selectItem label="Never" rendered="false"/>
    <zov:selectItem label="&lt;b&gt;Other&lt;/b&gt;" value="other"/>`
  expect(await showLabels({ Small: 1 }, content)).toEqual(['None', '<b>Other</b>', 'Small'])
})

test.for(['selectOneChoice', 'selectOneRadio', 'selectManyCheckbox'])(
  '%s offers an item only while its condition is true',
  async tag => {
    removeVariable('shop')
    const container = await showPage(
      `<zov:${tag}>
        <zov:selectItem label="Tea" value="T"/><zov:selectItem label="Soup" value="S" rendered="#{shop.hasSoup}"/>
      </zov:${tag}>`,
      { beans: { shop: { hasSoup: true } } },
    )
    const showsSoup = () => document.querySelector('.field')!.textContent!.includes('Soup')
    expect(showsSoup()).toBe(true)
    container.write('#{shop.hasSoup}', false)
    await vi.waitFor(() => expect(showsSoup()).toBe(false))
    container.write('#{shop.hasSoup}', true)
    await vi.waitFor(() => expect(showsSoup()).toBe(true))
  },
)
