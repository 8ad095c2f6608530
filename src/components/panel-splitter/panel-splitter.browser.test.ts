import { expect, test, vi } from 'vitest'
import { removeVariable } from '#el'
import { showPage } from '../../page/test-support.ts'
import '../common-tags/publish.ts'
import '../page-transitions/publish.ts'
import './index.ts'

const contents = () => Array.from(document.querySelectorAll('.zov-outputText'), text => text.textContent)

test('a splitter is empty while the model hides the selected item', async () => {
  removeVariable('shop')
  const container = await showPage(
    `<zov:panelSplitter selectedItem="#{shop.shown}">
      <zov:panelItem id="list"><zov:outputText value="List"/></zov:panelItem>
      <zov:panelItem id="details" rendered="#{not empty shop.order}"><zov:outputText value="Details"/></zov:panelItem>
    </zov:panelSplitter>`,
    { beans: { shop: { shown: 'details', order: 'Tea' } } },
  )
  await vi.waitFor(() => expect(contents()).toEqual(['Details']))
  container.write('#{shop.shown}', 'list')
  await vi.waitFor(() => expect(contents()).toEqual(['List']))
  container.write('#{shop.order}', null)
  container.write('#{shop.shown}', 'details')
  await vi.waitFor(() => expect(contents()).toEqual([]))
  container.write('#{shop.order}', 'Jam')
  await vi.waitFor(() => expect(contents()).toEqual(['Details']))
})

test('the user can go on typing in the navigator while the model changes', async () => {
  removeVariable('shop')
  const shop = { shown: 'list', search: '', news: 'Tea' }
  const container = await showPage(
    `<zov:panelSplitter selectedItem="#{shop.shown}">
      <zov:facet name="navigator"><zov:inputText value="#{shop.search}"/></zov:facet>
      <zov:panelItem id="list"><zov:outputText value="#{shop.news}"/></zov:panelItem>
    </zov:panelSplitter>`,
    { beans: { shop } },
  )
  await vi.waitFor(() => expect(contents()).toEqual(['Tea']))
  const field = document.querySelector('input')!
  field.focus()
  container.write('#{shop.news}', 'Jam')
  await vi.waitFor(() => expect(contents()).toEqual(['Jam']))
  expect(document.activeElement).toBe(field)
})
