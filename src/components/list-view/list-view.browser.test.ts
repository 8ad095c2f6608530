import { beforeEach, expect, test, vi } from 'vitest'
import { Collection, type Container } from '#container'
import { addVariable } from '#el'
import { registerRenderers, type ZovNode } from '#page'
import { finger } from '../../container/fingers.ts'
import { showPage } from '../../page/test-support.ts'
import '../common-tags/publish.ts'
import './index.ts'

registerRenderers('zov', {
  page(node: ZovNode) {
    const root = document.createElement('main')
    root.append(...node.renderSubNodes())
    return root
  },
})

const find = (selector: string) => document.querySelector<HTMLElement>(selector)!
const textsOf = (selector: string) =>
  Array.from(document.querySelectorAll<HTMLElement>(selector), element => element.innerText.trim())
const rows = () => textsOf('.zov-listItem:not(.zov-listItem-moreRows)')

interface Person {
  id: string
  name: string
}

const people = (count: number): Person[] =>
  Array.from({ length: count }, (_, at) => ({ id: `p${at}`, name: `${'ABCDEFGHIJ'[Math.floor(at / 10)]}${at}` }))

function showList(rows: Person[], attributes: string): Promise<Container> {
  const staff = new Collection(rows, { key: 'id', rangeSize: 10 })
  return showPage(
    `<zov:listView id="list" var="row" value="#{team.staff.collectionModel}" ${attributes}>
      <zov:listItem id="item"><zov:outputText value="#{row.name}"/></zov:listItem>
    </zov:listView>`,
    { beans: { team: { staff } } },
  )
}

test('rows come by pages, also after a failed fetch', async () => {
  const container = await showList(people(35), 'fetchSize="10"')
  await vi.waitFor(() => expect(rows()).toHaveLength(10))
  const more = () => find('.zov-listItem-moreRows')
  container.failNext('fetchSetRelativeTo')
  await finger.tap(more())
  await vi.waitFor(() => expect(find('#zov-loading')).toBe(null))
  await finger.tap(more())
  await vi.waitFor(() => expect(rows()).toHaveLength(20))
  await finger.tap(more())
  await vi.waitFor(() => expect(rows()).toHaveLength(30))
  await finger.tap(more())
  await vi.waitFor(() => expect(rows()).toEqual(people(35).map(({ name }) => name)))
  expect(more()).toBe(null)
})
