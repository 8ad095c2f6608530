import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { Collection, type Container } from '#container'
import { removeVariable } from '#el'
import { modes } from '#page'
import { finger } from '../../page/gestures/test-support.ts'
import { showPage, useOlderWebView } from '../../page/test-support.ts'
import '../../styles/zov.css'
import '../common-tags/publish.ts'
import '../selects/index.ts'
import './index.ts'

const find = (selector: string) => document.querySelector<HTMLElement>(selector)!
const findAll = (selector: string) => Array.from(document.querySelectorAll<HTMLElement>(selector))
const textsOf = (selector: string) => findAll(selector).map(element => element.textContent)
const names = () => textsOf('.zov-listItem:not(.zov-listItem-moreRows)')
const loadMore = () => find('.zov-listItem-moreRows')

interface Person {
  id: string
  name: string
}

const people = (count: number): Person[] =>
  Array.from({ length: count }, (_, at) => ({
    id: `p${at}`,
    name: `${'ABCDEFGHIJ'[Math.floor(at / 10)]}${at}`,
  }))

/** Shows a list of people. The events of the list and of its rows are collected in `heard`. */
async function showList(
  rows: Person[],
  attributes = '',
): Promise<{ container: Container; heard: Record<string, unknown>[] }> {
  removeVariable('team') // clears what the web view has cached in an earlier test
  const staff = new Collection(rows, { key: 'id', rangeSize: 10 })
  const heard: Record<string, unknown>[] = []
  const hear = (event: object) => {
    const { '.type': type, ...members } = event as Record<string, unknown>
    heard.push({ type: String(type).split('.').at(-1), ...members })
  }
  const container = await showPage(
    `<zov:listView id="list" var="row" value="#{team.staff.collectionModel}" ${attributes}
        selectionListener="#{team.hear}" moveListener="#{team.hear}">
      <zov:listItem id="item" actionListener="#{team.hear}"><zov:outputText value="#{row.name}"/></zov:listItem>
    </zov:listView>`,
    { beans: { team: { staff, hear, isShown: false } } },
  )
  if (!attributes.includes('rendered')) await vi.waitFor(() => expect(find('#list')).not.toBe(null))
  return { container, heard }
}

test('loads rows by pages, each row once, even after a failed fetch', async () => {
  const { container } = await showList(people(35), 'fetchSize="10"')
  expect(names()).toHaveLength(10)
  const [first] = findAll('.zov-listItem')

  container.failNext('fetchSetRelativeTo')
  loadMore().click()
  expect(document.body.ariaBusy).toBe('true')
  await vi.waitFor(() => expect(document.body.ariaBusy).toBe(null))
  for (const count of [20, 30, 35]) {
    loadMore().click()
    await vi.waitFor(() => expect(names()).toHaveLength(count))
  }
  expect(names()).toEqual(people(35).map(({ name }) => name))
  expect(loadMore()).toBe(null)
  expect(findAll('.zov-listItem')[0]).toBe(first)
})

test.for([
  ['fetchSetRelativeTo', 'a tap'],
  ['fetchSetRelativeTo', 'news of the model'],
  ['getValue', 'a tap'],
  ['getValue', 'news of the model'],
] as const)('rows that %s failed to load are loaded after %s', async ([method, way]) => {
  const { container } = await showList(people(45), 'rendered="#{team.isShown}" fetchSize="20"')
  const tryAgain = (news: unknown) =>
    way === 'a tap' ? loadMore().click() : container.write('#{team.isShown}', news)
  container.failNext(method)
  container.write('#{team.isShown}', true)
  await vi.waitFor(() => expect(loadMore()).not.toBe(null))
  expect(names().length).toBeLessThan(20)
  tryAgain('true')
  await vi.waitFor(() => expect(names()).toHaveLength(20))

  container.failNext('fetchSetRelativeTo')
  loadMore().click()
  expect(document.body.ariaBusy).toBe('true')
  await vi.waitFor(() => expect(document.body.ariaBusy).toBe(null))
  tryAgain(1)
  await vi.waitFor(() => expect(names()).toHaveLength(40))
  loadMore().click()
  await vi.waitFor(() => expect(names()).toHaveLength(45))
  expect(loadMore()).toBe(null)
})

test('rows that could not be fetched are loaded after the next change of the model', async () => {
  const { container } = await showList(people(60), 'rendered="#{team.isShown}"')
  const fetches = () => container.requests.filter(({ method }) => method === 'fetchSetRelativeTo').length
  const lags = [0, 200, 200, 200]
  container.lag = () => {
    if (fetches() === 1) container.failNext('fetchSetRelativeTo')
    return fetches() > 1 ? (lags.shift() ?? 0) : 0
  }
  container.write('#{team.isShown}', true)
  await vi.waitFor(() => expect(lags).toHaveLength(0))
  container.write('#{team.isShown}', 'true')
  await vi.waitFor(() => expect(names()).toHaveLength(20))
  container.write('#{team.isShown}', 1)
  await vi.waitFor(() => expect(names()).toHaveLength(60))
})

test('no row is missing when the bean of the collection changes while rows are loaded', async () => {
  // Because of the index, the page reads the whole bean, and each change replaces all that is cached of it.
  const { container } = await showList(people(20), `rendered="#{team['isShown']}"`)
  container.lag = () => {
    if (container.requests.at(-1)!.method === 'fetchSetRelativeTo') container.write('#{team.isShown}', 'true')
    return 20
  }
  container.write('#{team.isShown}', true)
  await vi.waitFor(() => expect(names()).toEqual(people(20).map(({ name }) => name)))
})

test('no row appears twice when others are added above while more are loaded', async () => {
  const rows = people(30)
  const { container, heard } = await showList(rows, 'fetchSize="10"')
  // The selection event ends last, and the update of the list has to wait for that.
  const lags = [200]
  container.lag = () => (heard.length === 0 ? 50 : (lags.shift() ?? 0))
  loadMore().click()
  await vi.waitFor(() => expect(heard).toHaveLength(1))
  container.change(() => rows.unshift({ id: 'new', name: 'new' }))
  await vi.waitFor(() => expect(names()).toEqual(rows.slice(0, 20).map(({ name }) => name)))
})

test('a row that gets another key while more are loaded is not blank', async () => {
  const rows = people(30)
  const { container } = await showList(rows, 'fetchSize="12"')
  container.lag = () => 50
  const added = people(11).map(({ id }) => ({ id: `new ${id}`, name: `New ${id}` }))
  container.change(() => (rows[12]!.id = 'renamed'))
  container.change(() => rows.splice(1, 0, ...added))
  loadMore().click()
  await vi.waitFor(() => expect(names()).toEqual(rows.slice(0, 24).map(({ name }) => name)))
})

test('a list still follows its collection when the page also reads the collection itself', async () => {
  const { container } = await showList(people(2), 'rendered="#{not empty team.staff}"')
  await vi.waitFor(() => expect(names()).toHaveLength(2))
  container.change(() => {
    ;(container.read('#{team.staff}') as Collection<Person>).rows = people(3)
  })
  await vi.waitFor(() => expect(names()).toHaveLength(3))
})

test('a list that has no value when it appears again shows all rows once it has one', async () => {
  removeVariable('club')
  const club: { names: string[] | null; isShown: boolean } = { names: ['Ann', 'Bob'], isShown: true }
  const container = await showPage(
    `<zov:listView var="row" value="#{club.names}" rendered="#{club.isShown}">
      <zov:listItem><zov:outputText value="#{row}"/></zov:listItem>
    </zov:listView>`,
    { beans: { club } },
  )
  await vi.waitFor(() => expect(names()).toEqual(['Ann', 'Bob']))
  container.change(() => (club.isShown = false))
  await vi.waitFor(() => expect(names()).toEqual([]))
  container.change(() => Object.assign(club, { names: null, isShown: true }))
  await vi.waitFor(() => expect(find('.zov-listView')).not.toBe(null))
  container.change(() => (club.names = ['Ann', 'Bob', 'Cem']))
  await vi.waitFor(() => expect(names()).toEqual(['Ann', 'Bob', 'Cem']))
})

test('a row that is added after the last page can be loaded', async () => {
  const { container } = await showList(people(10), 'fetchSize="10"')
  expect(loadMore()).toBe(null)
  container.change(() => {
    const staff = container.read('#{team.staff}') as Collection<Person>
    staff.rows = people(11)
  })
  await vi.waitFor(() => expect(loadMore()).not.toBe(null))
})

test('dividers start at each new title, count their rows and fold them, also after more rows were loaded', async () => {
  const { container } = await showList(
    people(25),
    `fetchSize="12" dividerAttribute="name" dividerMode="firstLetter" showDividerCount="true"
     collapsibleDividers="true" collapsedDividers="C"`,
  )
  const groups = () =>
    findAll('.zov-listView-divider').map(divider => [
      divider.querySelector('.zov-listView-dividerText')!.textContent,
      divider.querySelector('.zov-listView-dividerCounter')!.textContent,
    ])
  const shown = () => findAll('.zov-listItem').filter(row => row.offsetHeight > 0).length
  expect(groups()).toEqual([
    ['A', '10'],
    ['B', '2'],
  ])
  loadMore().click()
  await vi.waitFor(() => expect(names()).toHaveLength(24))
  expect(groups()).toEqual([
    ['A', '10'],
    ['B', '10'],
    ['C', '4'],
  ])
  expect(shown()).toBe(21)
  findAll('.zov-listView-divider')[0]!.click()
  expect(shown()).toBe(11)
  findAll('.zov-listView-divider')[2]!.click()
  expect(shown()).toBe(15)

  // A row stays hidden when only this row is re-rendered.
  const path = "team.staff.collectionModel.treeNodeBindings.providers['p3'].name"
  container.push({ variableChanges: { [path]: 'Ada' } })
  await vi.waitFor(() => expect(names()[3]).toBe('Ada'))
  expect(shown()).toBe(15)
})

test('a divider does not count rows that are not rendered', async () => {
  removeVariable('team')
  const team = { staff: new Collection(people(12), { key: 'id' }), areAllShown: true }
  const container = await showPage(
    `<zov:listView var="row" value="#{team.staff.collectionModel}"
        dividerAttribute="name" dividerMode="firstLetter" showDividerCount="true">
      <zov:listItem rendered="#{team.areAllShown or row.name lt 'B'}"/>
    </zov:listView>`,
    { beans: { team } },
  )
  const counts = () => textsOf('.zov-listView-dividerCounter')
  await vi.waitFor(() => expect(counts()).toEqual(['10', '2']))
  container.change(() => (team.areAllShown = false))
  await vi.waitFor(() => expect(counts()).toEqual(['10', '0']))
})

test('groups stay folded while rows are changed, added and moved to other groups', async () => {
  const rows = people(12)
  const { container } = await showList(
    rows,
    'dividerAttribute="name" dividerMode="firstLetter" collapsibleDividers="true"',
  )
  const shown = () => findAll('.zov-listItem').flatMap(row => (row.offsetHeight > 0 ? row.textContent : []))
  findAll('.zov-listView-divider')[0]!.click()
  expect(shown()).toEqual(['B10', 'B11'])

  const list = find('#list')
  container.change(() => (rows[10]!.name = 'Bea'))
  await vi.waitFor(() => expect(shown()).toEqual(['Bea', 'B11']))
  expect(find('#list')).toBe(list)

  container.change(() => (rows[10]!.name = 'Cleo'))
  await vi.waitFor(() => expect(textsOf('.zov-listView-divider')).toEqual(['A', 'C', 'B']))
  container.change(() => rows.push({ id: 'new', name: 'Ben' }))
  await vi.waitFor(() => expect(shown()).toEqual(['Cleo', 'B11', 'Ben']))
})

test('of two groups with the same title, only the folded one stays folded', async () => {
  const rows = ['A1', 'B1', 'A2'].map(name => ({ id: name, name }))
  const { container } = await showList(
    rows,
    'dividerAttribute="name" dividerMode="firstLetter" collapsibleDividers="true"',
  )
  const shown = () => findAll('.zov-listItem').flatMap(row => (row.offsetHeight > 0 ? row.textContent : []))
  findAll('.zov-listView-divider')[0]!.click()
  expect(shown()).toEqual(['B1', 'A2'])
  container.change(() => rows.push({ id: 'A3', name: 'A3' }))
  await vi.waitFor(() => expect(shown()).toEqual(['B1', 'A2', 'A3']))
})

test.for([
  ['name', ['𠮷', 'A']],
  ['name} #{club.close()', []],
] as const)('rows that the model groups by %j', async ([property, titles]) => {
  removeVariable('club')
  const club = { property, state: 'open', members: [{ name: '𠮷野' }, { name: 'Ann' }] }
  const container = await showPage(
    `<zov:listView id="list" var="row" value="#{club.members}" styleClass="#{club.state}"
        dividerAttribute="#{club.property}" dividerMode="firstLetter">
      <zov:listItem><zov:outputText value="#{row.name}"/></zov:listItem>
    </zov:listView>`,
    { beans: { club } },
  )
  await vi.waitFor(() => expect(names()).toEqual(['𠮷野', 'Ann']))
  expect(textsOf('.zov-listView-divider')).toEqual(titles)
  // If a rendering after a change misses a value, it requests that from the Java layer.
  container.change(() => (club.state = 'full'))
  expect(JSON.stringify(container.requests)).not.toContain('close')
})

test.for(['people', 'all.collectionModel'])('commands can call methods of their row in %s', async rows => {
  removeVariable('club')
  const calls: string[] = []
  const people = ['Ann', 'Bob'].map(name => ({
    name,
    greet: () => void calls.push(`greet ${name}`),
    open: () => void calls.push(`open ${name}`),
  }))
  const club = {
    people,
    all: new Collection(people, { key: 'name' }),
    call: (name: string) => void calls.push(`call ${name}`),
  }
  await showPage(
    `<zov:listView id="list" var="row" value="#{club.${rows}}">
      <zov:listItem actionListener="#{row.greet}" action="#{row.open}">
        <zov:actionListener binding="#{club.call(row.name)}"/>
        <zov:outputText value="#{row.name}"/>
      </zov:listItem>
    </zov:listView>`,
    { beans: { club } },
  )
  await vi.waitFor(() => expect(names()).toEqual(['Ann', 'Bob']))
  findAll('.zov-listItem')[1]!.click()
  await vi.waitFor(() => expect(calls).toEqual(['call Bob', 'greet Bob', 'open Bob']))
})

test.for(['people', 'all.collectionModel'])(
  'the rows of %s can have collections, and so can theirs',
  async rows => {
    removeVariable('club')
    const collect = (...ids: string[]) =>
      new Collection(
        ids.map(id => ({ id, toys: new Collection([{ id: 'Ball' }], { key: 'id' }) })),
        { key: 'id', rangeSize: 2 },
      )
    const people = [
      { name: 'Ann', pets: collect('Rex', 'Pip', 'Max') },
      { name: 'Bob', pets: collect('Leo') },
    ]
    const club = { people, all: new Collection(people, { key: 'name' }) }
    const container = await showPage(
      `<zov:listView var="row" value="#{club.${rows}}">
      <zov:listItem>
        <zov:iterator var="pet" value="#{row.pets.collectionModel}"><zov:outputText value="#{pet.id} "/>
          <zov:iterator var="toy" value="#{pet.toys.collectionModel}"><zov:outputText value="#{toy.id} "/></zov:iterator>
        </zov:iterator>
      </zov:listItem>
    </zov:listView>`,
      { beans: { club } },
    )
    const [ann, bob] = people
    await vi.waitFor(() => expect(names()).toEqual(['Rex Ball Pip Ball Max Ball ', 'Leo Ball ']))
    container.change(() => {
      people.reverse()
      ann!.pets.rows.splice(1, 1)
    })
    await vi.waitFor(() => expect(names()).toEqual(['Leo Ball ', 'Rex Ball Max Ball ']))
    container.change(() => bob!.pets.rows[0]!.toys.rows.push({ id: 'Bone' }))
    await vi.waitFor(() => expect(names()).toEqual(['Leo Ball Bone ', 'Rex Ball Max Ball ']))
  },
)

test('a row without a code gets no title after the titles and the rows of a filtered list have changed', async () => {
  removeVariable('club')
  const people = [
    { name: 'Ann', code: 'A' },
    { name: 'Bob', code: null },
  ]
  const club = { titles: { A: 'Aunt' }, all: new Collection(people, { key: 'name' }) }
  const container = await showPage(
    `<zov:listView var="row" value="#{club.all.collectionModel}">
      <zov:listItem><zov:outputText value="#{club.titles[row.code]} #{row.name}"/></zov:listItem>
    </zov:listView>`,
    { beans: { club } },
  )
  await vi.waitFor(() => expect(names()).toEqual(['Aunt Ann', ' Bob']))
  container.change(() => (club.all.rows = people.slice(1)))
  await vi.waitFor(() => expect(names()).toEqual([' Bob']))
  container.change(() => (club.titles = { A: 'Dr.' }))
  container.change(() => (club.all.rows = [...people, { name: 'Cem', code: null }]))
  await vi.waitFor(() => expect(names()).toEqual(['Dr. Ann', ' Bob', ' Cem']))
})

test('page scripts find the rows by their numbers, also when the list and its rows change at once', async () => {
  removeVariable('club')
  const club = { isEditing: false, names: ['Ann', 'Bob', 'Cem'], mark: '' }
  const container = await showPage(
    `<zov:listView var="row" value="#{club.names}" editMode="#{club.isEditing}">
      <zov:listItem><zov:outputText value="#{row}"/></zov:listItem>
    </zov:listView>
    <zov:listView>
      <zov:listItem/>
      <zov:iterator var="row" value="#{club.names}">
        <zov:listItem styleClass="#{club.mark}"><zov:outputText value="#{row}"/></zov:listItem>
      </zov:iterator>
    </zov:listView>`,
    { beans: { club } },
  )
  const rows = () =>
    findAll('.zov-listItem').map(row => row.getAttribute('data-listViewRk') + row.textContent)
  await vi.waitFor(() => expect(rows()).toEqual(['0Ann', '1Bob', '2Cem', '0', '1Ann', '2Bob', '3Cem']))
  container.change(() => Object.assign(club, { isEditing: true, names: ['Cem', 'Bob', 'Ann'], mark: 'new' }))
  await vi.waitFor(() => expect(rows()).toEqual(['0Cem', '1Bob', '2Ann', '0', '1Cem', '2Bob', '3Ann']))
})

test.for([
  ['listView', '<zov:listItem><zov:outputText value="#{row}"/></zov:listItem>'],
  ['iterator', '<zov:outputText value="#{row}"/>'],
])('a %s disappears when a method hides it because it has lost its rows', async ([tag, row]) => {
  removeVariable('club')
  const club: { names: string[] | null } = { names: ['Ann'] }
  const container = await showPage(
    `<zov:${tag} var="row" value="#{club.names}" rendered="#{club.hasNames()}">${row}</zov:${tag}>`,
    { beans: { club: Object.assign(club, { hasNames: () => club.names !== null }) } },
  )
  await vi.waitFor(() => expect(textsOf('.zov-outputText')).toEqual(['Ann']))
  container.write('#{club.names}', null)
  await vi.waitFor(() => expect(textsOf('.zov-outputText, .zov-listView')).toEqual([]))
})

test('a row is as high as a picture that floats beside its text', async () => {
  const picture = '<zov:image source="a.svg" inlineStyle="float: left; width: 80px; height: 80px"/>'
  await showPage(
    `<zov:listView><zov:listItem>${picture}<zov:outputText value="A"/></zov:listItem></zov:listView>`,
  )
  expect(document.querySelector<HTMLElement>('.zov-listItem')!.offsetHeight).toBeGreaterThan(80)
})

test('rows of the same day share a divider', async () => {
  removeVariable('club')
  const meetings = [8, 18, 30].map(hour => ({ name: `${hour}`, date: new Date(2026, 2, 31, hour) }))
  await showPage(
    `<zov:listView var="row" value="#{club.meetings}" dividerAttribute="date">
      <zov:listItem><zov:outputText value="#{row.name}"/></zov:listItem>
    </zov:listView>`,
    { beans: { club: { meetings } } },
  )
  await vi.waitFor(() => expect(textsOf('.zov-listView-divider')).toEqual(['3/31/26', '4/1/26']))
})

test('rows whose group titles look the same are in one group', async () => {
  removeVariable('club')
  const members = ['', null].map(city => ({ city }))
  const container = await showPage(
    `<zov:listView id="list" var="row" value="#{club.members}" dividerAttribute="city"><zov:listItem/></zov:listView>`,
    { beans: { club: { members } } },
  )
  const kinds = () =>
    Array.from(find('#list').children, part => (part.matches('.zov-listItem') ? 'row' : 'divider'))
  await vi.waitFor(() => expect(kinds()).toEqual(['divider', 'row', 'row']))
  container.change(() => members.push({ city: null }))
  await vi.waitFor(() => expect(kinds()).toEqual(['divider', 'row', 'row', 'row']))
})

test('rows of a folded group are shown again when the model no longer groups them', async () => {
  removeVariable('club')
  const club = {
    property: 'city',
    members: [
      { name: 'Ann', city: '' },
      { name: 'Bob', city: 'Bern' },
    ],
  }
  const container = await showPage(
    `<zov:listView id="list" var="row" value="#{club.members}" dividerAttribute="#{club.property}"
        collapsibleDividers="true">
      <zov:listItem><zov:outputText value="#{row.name}"/></zov:listItem>
    </zov:listView>`,
    { beans: { club } },
  )
  await vi.waitFor(() => expect(names()).toHaveLength(2))
  const shown = () => findAll('.zov-listItem').filter(row => row.offsetHeight > 0).length
  expect(shown()).toBe(2)
  findAll('.zov-listView-divider')[1]!.click()
  expect(shown()).toBe(1)
  container.change(() => (club.property = ''))
  await vi.waitFor(() => expect(findAll('.zov-listView-divider')).toEqual([]))
  expect(shown()).toBe(2)
})

test('a list without a value shows its rows once the model has them', async () => {
  const team: { staff: Person[] | null } = { staff: null }
  const container = await showPage(
    `<zov:listView id="late" var="row" value="#{team.staff}">
      <zov:listItem><zov:outputText value="#{row.name}"/></zov:listItem>
    </zov:listView>`,
    { beans: { team } },
  )
  await vi.waitFor(() => expect(find('#late')).not.toBe(null))
  container.change(() => (team.staff = people(2)))
  await vi.waitFor(() => expect(names()).toEqual(['A0', 'A1']))
  container.change(() => (team.staff = null))
  await vi.waitFor(() => expect(names()).toEqual([]))
  expect(find('#late')).not.toBe(null)
})

test('a row whose key is the text "null" is written like any other', async () => {
  removeVariable('club')
  const member = { surname: 'null', city: 'Bern' }
  await showPage(
    `<zov:listView var="row" value="#{club.members.collectionModel}">
      <zov:listItem><zov:inputText value="#{row.city}"/></zov:listItem>
    </zov:listView>`,
    { beans: { club: { members: new Collection([member], { key: 'surname' }) } } },
  )
  await vi.waitFor(() => expect(find('.zov-listItem input')).toHaveProperty('value', 'Bern'))
  const input = find('.zov-listItem input') as HTMLInputElement
  input.focus()
  input.value = 'Basel'
  input.dispatchEvent(new Event('input'))
  input.blur()
  await vi.waitFor(() => expect(member.city).toBe('Basel'))
})

test('a row without a collection stays selected when the rows are re-rendered', async () => {
  const section = { open: 'a' }
  const row = (name: string) =>
    `<zov:listItem styleClass="#{section.open == '${name}' ? 'open' : ''}">
      <zov:setPropertyListener from="${name}" to="#{section.open}"/>
    </zov:listItem>`
  await showPage(`<zov:listView>${row('a')}${row('b')}${row('c')}</zov:listView>`, { beans: { section } })
  const isChosen = (position: number) => () => {
    const chosen = findAll('.zov-listItem')[position]
    expect(findAll('.open')).toEqual([chosen])
    expect(findAll('.zov-listItem-selected')).toEqual([chosen])
  }
  for (const position of [1, 2, 0]) {
    await finger.tap(findAll('.zov-listItem')[position]!)
    await vi.waitFor(isChosen(position))
  }
})

test('a tap selects a row, performs its action, and reports the row that was selected before', async () => {
  const { heard } = await showList(people(6), 'fetchSize="3"')
  const [first, second, third] = findAll('.zov-listItem')
  await finger.tap(second!)
  await vi.waitFor(() => expect(heard).toHaveLength(2))
  await finger.tap(third!)
  await vi.waitFor(() => expect(heard).toHaveLength(4))
  expect(heard).toEqual([
    { type: 'ActionEvent' },
    { type: 'SelectionEvent', oldRowKey: 'p0', selectedRowKeys: ['p1'] },
    { type: 'ActionEvent' },
    { type: 'SelectionEvent', oldRowKey: 'p1', selectedRowKeys: ['p2'] },
  ])
  expect(findAll('.zov-listItem-selected')).toEqual([third])

  // The load-more item is not a row. It disappears after the tap, since all rows are loaded.
  await finger.tap(loadMore())
  await vi.waitFor(() => expect(heard).toHaveLength(5))
  expect(heard[4]).toEqual({ type: 'SelectionEvent', oldRowKey: 'p2', selectedRowKeys: [] })
  expect(names()).toHaveLength(6)
  expect(findAll('.zov-listItem-selected')).toEqual([third])
  expect(first!.isConnected).toBe(true)
})

test.for(['ltr', 'rtl'])(
  'on a page that runs %s, a long divider is cut at the end of its text',
  async dir => {
    document.documentElement.dir = dir
    for (const name of [
      'Northern Lighthouse Trading Company '.repeat(3),
      'شركة المنارة الشمالية للتجارة '.repeat(5),
    ]) {
      await showList([{ id: '1', name }], 'dividerAttribute="name" collapsibleDividers="true"')
      const text = find('.zov-listView-dividerButton')
      const start = document.createRange()
      start.setStart(text.firstChild!, 0)
      start.setEnd(text.firstChild!, 1)
      const [letter, box] = [start, text].map(part => part.getBoundingClientRect())
      expect(letter!.left).toBeGreaterThanOrEqual(box!.left)
      expect(letter!.right).toBeLessThanOrEqual(box!.right)
    }
    document.documentElement.dir = ''
  },
)

test('each row has one handle in edit mode, including rows that are loaded later', async () => {
  await showList(people(20), 'fetchSize="10" editMode="true"')
  loadMore().click()
  await vi.waitFor(() => expect(names()).toHaveLength(20))
  const rows = findAll('.zov-listItem')
  expect(rows.map(row => row.querySelectorAll('.zov-listItem-handle').length)).toEqual(rows.map(() => 1))
})

test.for([
  ['a divider', 'dividerAttribute="name" dividerMode="firstLetter"', 1, 'Bob'],
  ['the rows to be loaded', 'fetchSize="3"', 2, 'Ben'],
] as const)(
  'a row dropped before %s is reported with the row after it, and goes back if the model keeps its order',
  async ([, attributes, target, follower]) => {
    const rows = ['Ann', 'Abe', 'Bob', 'Ben'].map(name => ({ id: name, name }))
    const { heard } = await showList(rows, `editMode="true" ${attributes}`)
    const before = names()
    const handles = findAll('.zov-listItem-handle')
    const { x, width } = handles[0]!.getBoundingClientRect()
    await finger.press(handles[0]!)
    for (const handle of [...handles.slice(1, target + 1), handles[target]!]) {
      await finger.move({
        x: x + width / 2,
        y: handle.closest('.zov-listItem')!.getBoundingClientRect().bottom - 3,
      })
    }
    await finger.lift()
    await vi.waitFor(() => expect(heard).toHaveLength(1))
    expect(heard[0]).toMatchObject({ rowKeyMoved: 'Ann', rowKeyInsertedBefore: follower })
    await vi.waitFor(() => expect(names()).toEqual(before))
  },
)

test('a row that an iterator has created goes back if the model keeps its order', async () => {
  removeVariable('team')
  const team = { staff: people(3), isMoved: false }
  await showPage(
    `<zov:listView editMode="true">
      <zov:setPropertyListener type="move" from="#{true}" to="#{team.isMoved}"/>
      <zov:iterator var="row" value="#{team.staff}">
        <zov:listItem><zov:outputText value="#{row.name}"/></zov:listItem>
      </zov:iterator>
    </zov:listView>`,
    { beans: { team } },
  )
  const [first, , third] = findAll('.zov-listItem-handle')
  await finger.press(first!)
  for (let step = 0; step < 2; step++) await finger.move(third!)
  await finger.lift()
  await vi.waitFor(() => expect(team.isMoved).toBe(true))
  await vi.waitFor(() => expect(names()).toEqual(['A0', 'A1', 'A2']))
})

test.for(['', 'dividerAttribute="name" dividerMode="firstLetter"'])(
  'a drag continues while rows are added, and ends when its row is removed: %s',
  async attributes => {
    const rows = people(4)
    const { container, heard } = await showList(rows, `editMode="true" ${attributes}`)
    const staff = container.read('#{team.staff}') as Collection<Person>
    const drag = async (way: number) => {
      const handle = findAll('.zov-listItem-handle')[0]!.getBoundingClientRect()
      const x = handle.x + handle.width / 2
      await finger.press({ x, y: handle.bottom - 5 })
      await finger.move({ x, y: handle.bottom + way / 2 })
      return () => finger.move({ x, y: handle.bottom + way })
    }
    const height = findAll('.zov-listItem')[0]!.offsetHeight
    const goOn = await drag(1.7 * height)
    container.change(() => (staff.rows = [...rows, { id: 'new', name: 'A9' }]))
    await goOn()
    await finger.lift()
    await vi.waitFor(() => expect(heard).toHaveLength(1))
    expect(heard[0]).toMatchObject({ rowKeyMoved: 'p0', rowKeyInsertedBefore: 'p3' })

    await vi.waitFor(() => expect(names()[0]).toBe('A0'))
    await Promise.all(document.getAnimations().map(({ finished }) => finished))
    await drag(height)
    container.change(() => (staff.rows = rows.slice(1)))
    await finger.lift()
    expect(names()).toEqual(['A1', 'A2', 'A3'])
    await vi.waitFor(() => expect(findAll('.zov-listItem-drop-spacer, .notSelect')).toEqual([]))
    expect(heard).toHaveLength(1)
  },
)

test('nothing keeps running for a row that is held while another page is shown', async () => {
  await showList(people(3), 'editMode="true"')
  const { x, y } = find('.zov-listItem-handle').getBoundingClientRect()
  await finger.press({ x, y })
  await finger.move({ x, y: y + 20 })
  await showPage('<zov:outputText value="Next"/>')
  const frame = vi.spyOn(window, 'requestAnimationFrame')
  await vi.waitFor(async () => {
    frame.mockClear()
    await new Promise(resolve => setTimeout(resolve, 100))
    expect(frame).not.toHaveBeenCalled()
  })
  await finger.lift()
})

test('a row picked up at the edge of the list scrolls it only when it is moved further', async () => {
  await showList(people(20), 'editMode="true" inlineStyle="height: 200px"')
  const list = find('#list')
  const { bottom } = list.getBoundingClientRect()
  const handle = findAll('.zov-listItem-handle').findLast(one => one.getBoundingClientRect().bottom < bottom)!
  const { x, bottom: y } = handle.getBoundingClientRect()
  await finger.press({ x, y: y - 1 })
  await finger.move({ x: x - 20, y })
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(list.scrollTop).toBe(0)
  await finger.move({ x, y: y + 20 })
  await vi.waitFor(() => expect(list.scrollTop).toBeGreaterThan(0))
  await finger.lift()
})

test('a row that is added between hidden ones appears in the right place, and the others stay', async () => {
  removeVariable('team')
  const staff = new Collection(people(5), { key: 'id' })
  const container = await showPage(
    `<zov:listView var="row" value="#{team.staff.collectionModel}">
      <zov:listItem rendered="#{row.name != 'A1' and row.name != 'A2'}"><zov:outputText value="#{row.name}"/></zov:listItem>
    </zov:listView>`,
    { beans: { team: { staff } } },
  )
  await vi.waitFor(() => expect(names()).toEqual(['A0', 'A3', 'A4']))
  const before = findAll('.zov-listItem')
  container.change(() => staff.rows.splice(2, 0, { id: 'new', name: 'new' }))
  await vi.waitFor(() => expect(names()).toEqual(['A0', 'new', 'A3', 'A4']))
  expect(findAll('.zov-listItem').toSpliced(1, 1)).toEqual(before)
})

test('only the texts of a row that can be held cannot be selected', async () => {
  const row = (listener: string) => `<zov:listItem>${listener}<zov:outputText value="A"/></zov:listItem>`
  const hold = '<zov:setPropertyListener type="tapHold" from="true" to="#{team.held}"/>'
  await showPage(`<zov:listView>${row('')}${row(hold)}</zov:listView>`)
  const texts = findAll('.zov-listItem .zov-outputText')
  expect(texts.map(text => getComputedStyle(text).userSelect)).toEqual(['auto', 'none'])
})

test('a plain list shows the order that the model has after a move, even if its rows can be held and swiped', async () => {
  removeVariable('team')
  const team = {
    staff: people(4),
    done: '',
    move({ rowKeyMoved, rowKeyInsertedBefore }: Record<string, number>) {
      const moved = this.staff[rowKeyMoved!]!
      const others = this.staff.filter(person => person !== moved)
      this.staff = others.toSpliced(rowKeyInsertedBefore!, 0, moved)
    },
  }
  await showPage(
    `<zov:listView id="list" var="row" value="#{team.staff}" editMode="true" moveListener="#{team.move}">
      <zov:listItem>
        <zov:setPropertyListener type="swipeUp" from="swiped" to="#{team.done}"/>
        <zov:setPropertyListener type="tapHold" from="held" to="#{team.done}"/>
        <zov:outputText value="#{row.name}"/>
      </zov:listItem>
    </zov:listView>`,
    { beans: { team } },
  )
  const [first, , third] = findAll('.zov-listItem-handle')
  await finger.press(third!)
  await new Promise(resolve => setTimeout(resolve, 900))
  for (let step = 0; step < 2; step++) await finger.move(first!)
  await finger.lift()
  await vi.waitFor(() => expect(team.staff.map(({ name }) => name)).toEqual(['A2', 'A0', 'A1', 'A3']))
  await vi.waitFor(() => expect(names()).toEqual(['A2', 'A0', 'A1', 'A3']))
  expect(team.done).toBe('')
})

test.for([
  ['one to the end', 'bcdea', 1],
  ['two to the front', 'deabc', 2],
  ['the other way round', 'edcba', 4],
  ['one goes and one comes', 'acxde', 1],
] as const)('rows keep their elements, and few are moved: %s', async ([, order, moves]) => {
  const row = (id: string) => ({ id, name: id })
  const staff = new Collection([...'abcde'].map(row), { key: 'id' })
  removeVariable('team')
  const container = await showPage(
    `<zov:listView id="list" var="row" value="#{team.staff.collectionModel}">
      <zov:listItem><zov:outputText value="#{row.name}"/></zov:listItem>
    </zov:listView>`,
    { beans: { team: { staff } } },
  )
  await vi.waitFor(() => expect(names()).toEqual([...'abcde']))
  const before = new Map(findAll('.zov-listItem').map(element => [element.textContent, element]))
  const moved: Node[] = []
  const observer = new MutationObserver(records => {
    for (const { addedNodes } of records) moved.push(...addedNodes)
  })
  observer.observe(find('#list'), { childList: true })
  container.change(() => (staff.rows = [...order].map(row)))
  await vi.waitFor(() => expect(names()).toEqual([...order]))
  for (const element of findAll('.zov-listItem')) {
    expect(before.get(element.textContent) ?? element).toBe(element)
  }
  expect(moved).toHaveLength(moves)
})

test('edits and presses in a row without a key stay with that row when others are added above', async () => {
  const order = {
    lines: ['Nails', 'Pins', 'Screws'].map((product, at) => ({ product, amount: at })),
    chosen: '',
    removed: [] as string[],
    remove() {
      this.removed.push(this.chosen)
    },
  }
  const { lines } = order
  const container = await showPage(
    `<zov:listView var="line" value="#{order.lines}">
      <zov:listItem>
        <zov:inputText value="#{line.amount}"/>
        <zov:commandButton text="Remove" actionListener="#{order.remove}">
          <zov:setPropertyListener from="#{line.product}" to="#{order.chosen}"/>
        </zov:commandButton>
      </zov:listItem>
    </zov:listView>`,
    { beans: { order } },
  )
  await vi.waitFor(() => expect(findAll('input')).toHaveLength(3))
  const input = findAll('input')[1] as HTMLInputElement
  input.focus()
  await userEvent.keyboard('{End}0')
  container.change(() => (order.lines = [{ product: 'Glue', amount: 1 }, ...lines]))
  await userEvent.keyboard('5')
  expect(findAll('input')[2]).toBe(input)
  input.blur()
  await vi.waitFor(() =>
    expect(order.lines.map(({ amount }) => String(amount))).toEqual(['1', '0', '105', '2']),
  )

  await finger.press(findAll('.zov-commandButton')[1]!)
  container.change(() => (order.lines = [{ product: 'Rope', amount: 1 }, ...order.lines]))
  await finger.lift()
  await vi.waitFor(() => expect(order.removed).toEqual(['Nails']))
})

test.for([
  ['#{work.tasks.collectionModel}', 'remove'],
  ['#{work.tasks.collectionModel}', 'create'],
  ['#{work.tasks.rows}', 'remove'],
  ['#{work.tasks.rows}', 'create'],
] as const)(
  'a command continues with its row when the model changes the others meanwhile: %s, %s',
  async ([value, change]) => {
    removeVariable('work')
    const tasks = new Collection(
      [...'abcd'].map(id => ({ id, name: `Task ${id}`, isDone: false })),
      { key: 'id' },
    )
    const done: string[] = []
    const work = { tasks, id: '', name: '', finish: () => void done.push(`${work.id}: ${work.name}`) }
    const container = await showPage(
      `<zov:listView var="task" value="${value}">
      <zov:listItem>
        <zov:commandButton text="Done" actionListener="#{work.finish}">
          <zov:setPropertyListener from="#{task.id}" to="#{work.id}"/>
          <zov:setPropertyListener from="#{task.name}" to="#{work.name}"/>
          <zov:setPropertyListener from="true" to="#{task.isDone}"/>
        </zov:commandButton>
      </zov:listItem>
    </zov:listView>`,
      { beans: { work } },
    )
    await vi.waitFor(() => expect(findAll('.zov-commandButton')).toHaveLength(4))
    container.delay = 30
    findAll('.zov-commandButton')[1]!.click()
    await vi.waitFor(() => expect(work.id).toBe('b'))
    container.change(() => {
      if (change === 'remove') tasks.rows.shift()
      else tasks.rows.unshift({ id: 'new', name: 'New task', isDone: false })
    })
    await vi.waitFor(() => expect(done).toEqual(['b: Task b']))
    expect(tasks.rows.filter(({ isDone }) => isDone).map(({ id }) => id)).toEqual(['b'])
  },
)

test.for(['#{work.tasks.collectionModel}', '#{work.tasks.rows}'])(
  'a command that removes its own row is completed: %s',
  async value => {
    removeVariable('work')
    const tasks = new Collection([{ id: 'a' }, { id: 'b' }, { id: 'c' }], { key: 'id' })
    const done: string[] = []
    const remove = () => void (tasks.rows = tasks.rows.filter(({ id }) => id !== work.id))
    const work = { tasks, id: '', remove, note: () => void done.push(work.id) }
    await showPage(
      `<zov:listView var="task" value="${value}">
        <zov:listItem>
          <zov:commandButton text="Remove" actionListener="#{work.note}">
            <zov:setPropertyListener from="#{task.id}" to="#{work.id}"/>
            <zov:actionListener binding="#{work.remove}"/>
            <zov:actionListener binding="#{work.note}"/>
          </zov:commandButton>
        </zov:listItem>
      </zov:listView>`,
      { beans: { work } },
    )
    await vi.waitFor(() => expect(findAll('.zov-commandButton')).toHaveLength(3))
    findAll('.zov-commandButton')[1]!.click()
    await vi.waitFor(() => expect(done).toEqual(['b', 'b']))
    await vi.waitFor(() => expect(findAll('.zov-commandButton')).toHaveLength(2))
    expect(tasks.rows.map(({ id }) => id)).toEqual(['a', 'c'])
  },
)

test('a checkbox that could not be stored goes back to the value of its own row', async () => {
  removeVariable('work')
  const rows = [true, false, true].map((isDone, at) => ({ id: String(at), isDone }))
  const tasks = new Collection(rows, { key: 'id' })
  const container = await showPage(
    `<zov:listView var="task" value="#{work.tasks.collectionModel}">
      <zov:listItem><zov:selectBooleanCheckbox value="#{task.isDone}"/></zov:listItem>
    </zov:listView>`,
    { beans: { work: { tasks } } },
  )
  const ticks = () => findAll('[role=checkbox]').map(box => box.ariaChecked)
  await vi.waitFor(() => expect(ticks()).toEqual(['true', 'false', 'true']))
  container.delay = 30
  container.failNext('setValue')
  findAll('[role=checkbox]')[1]!.click()
  container.change(() => tasks.rows.shift())
  await vi.waitFor(() => expect(ticks()).toEqual(['false', 'true']))
})

const typeInto = async (input: HTMLElement, text: string) => {
  input.focus()
  await userEvent.keyboard(`{End}${text}`)
}

test('text typed in a row stays there while an earlier edit changes the values and the order of the rows', async () => {
  removeVariable('order')
  const order = {
    lines: [1, 2, 3].map(amount => ({ amount, total: 0, tax: 0, note: '' })),
    calculate() {
      const lines = this.lines.map(line => ({ ...line, amount: Number(line.amount) }))
      for (const line of lines) [line.total, line.tax] = [line.amount * 10, line.amount]
      this.lines = lines.sort((one, other) => one.total - other.total)
    },
  }
  const container = await showPage(
    `<zov:listView var="line" value="#{order.lines}">
      <zov:listItem>
        <zov:inputText value="#{line.amount}" valueChangeListener="#{order.calculate}"/>
        <zov:inputText value="#{line.note}"/>
        <zov:outputText value="#{line.total}"/>
      </zov:listItem>
    </zov:listView>`,
    { beans: { order } },
  )
  await vi.waitFor(() => expect(findAll('input')).toHaveLength(6))
  const [amount, note] = findAll('input') as [HTMLInputElement, HTMLInputElement]
  container.delay = 100
  await typeInto(amount, '9')
  await typeInto(note, 'soon')
  await vi.waitFor(() => expect(textsOf('.zov-listItem')).toEqual(['20', '30', '190']))
  expect(document.activeElement).toBe(note)
  await userEvent.keyboard('er')
  note.blur()
  await vi.waitFor(() => expect(order.lines.map(({ note }) => note)).toEqual(['', '', 'sooner']))
})

interface Task {
  id: string
  name: string
  note?: string
}

/** Shows tasks, each with a text that the user can edit. */
async function showTasks(rows: Task[], value: string): Promise<[Container, Collection<Task>]> {
  removeVariable('work')
  const tasks = new Collection(rows, { key: 'id' })
  const container = await showPage(
    `<zov:listView var="task" value="${value}">
      <zov:listItem><zov:outputText value="#{task.name}-"/><zov:inputText value="#{task.note}"/></zov:listItem>
    </zov:listView>`,
    { beans: { work: { tasks } } },
  )
  await vi.waitFor(() => expect(findAll('input')).toHaveLength(rows.length))
  return [container, tasks]
}

test.for(['#{work.tasks.collectionModel}', '#{work.tasks.rows}'])(
  'a row stays selected when others are added above it: %s',
  async value => {
    const [container, tasks] = await showTasks(
      [
        { id: 'a', name: 'Ann' },
        { id: 'b', name: 'Bob' },
      ],
      value,
    )
    const [first] = findAll('.zov-listItem')
    await finger.tap(first!.querySelector('.zov-outputText')!)
    container.change(() => (tasks.rows = [{ id: 'c', name: 'Cid' }, ...tasks.rows]))
    await vi.waitFor(() => expect(findAll('.zov-listItem')).toHaveLength(3))
    expect(findAll('.zov-listItem-selected')).toEqual([first])
    expect(first!.textContent).toBe('Ann-')
  },
)

test.for(['#{work.tasks.collectionModel}', '#{work.tasks.rows}'])(
  'text typed in a row does not get into another record that takes its place: %s',
  async value => {
    const [container, tasks] = await showTasks(
      [
        { id: 'a', name: 'Ann' },
        { id: 'b', name: 'Bob' },
      ],
      value,
    )
    await typeInto(findAll('input')[1]!, 'call')
    container.change(() => (tasks.rows = [tasks.rows[0]!, { id: 'c', name: 'Cid' }]))
    await vi.waitFor(() => expect(names()).toEqual(['Ann-', 'Cid-']))
    await userEvent.keyboard('!')
    ;(document.activeElement as HTMLElement).blur()
    container.change(() => (tasks.rows = [...tasks.rows, { id: 'd', name: 'Dan' }]))
    await vi.waitFor(() => expect(findAll('input')).toHaveLength(3))
    expect(tasks.rows.map(({ note }) => note ?? '')).toEqual(['', '', ''])
    expect(findAll('input').map(input => (input as HTMLInputElement).value)).toEqual(['', '', ''])
  },
)

test.for([
  ['a blank record', ''],
  ['one with a name', 'Ann'],
] as const)('the user can continue to type when the row gets its final key: %s', async ([, name]) => {
  const rows = [
    { id: 'a', name: 'Zoe' },
    { id: 'new', name },
  ]
  const [container, tasks] = await showTasks(rows, '#{work.tasks.collectionModel}')
  const note = findAll('input')[1] as HTMLInputElement
  await typeInto(note, 'call')
  await finger.tap(findAll('.zov-outputText')[1]!)
  await typeInto(note, ' him')
  container.change(() => (tasks.rows = [tasks.rows[0]!, { ...tasks.rows[1]!, id: '17' }]))
  await vi.waitFor(() => expect(findAll('.zov-listItem')[1]!.dataset['listviewrk']).toBe('17'))
  await userEvent.keyboard('!')
  expect(findAll('input')[1]).toBe(note)
  expect(findAll('.zov-listItem-selected')).toEqual([note.closest('.zov-listItem')])
  note.blur()
  await vi.waitFor(() => expect(tasks.rows[1]).toMatchObject({ id: '17', note: 'call him!' }))
})

test('the user can continue to type in a row after changing its key', async () => {
  removeVariable('shop')
  const products = new Collection(
    ['A1', 'B1'].map(code => ({ code, note: '' })),
    { key: 'code' },
  )
  const container = await showPage(
    `<zov:listView var="product" value="#{shop.products.collectionModel}">
      <zov:listItem><zov:inputText value="#{product.code}"/><zov:inputText value="#{product.note}"/></zov:listItem>
    </zov:listView>`,
    { beans: { shop: { products } } },
  )
  await vi.waitFor(() => expect(findAll('input')).toHaveLength(4))
  container.delay = 30
  const [, , code, note] = findAll('input')
  await typeInto(code!, '2')
  await typeInto(note!, 'sold')
  await vi.waitFor(() => expect(findAll('.zov-listItem')[1]!.dataset['listviewrk']).toBe('B12'))
  await userEvent.keyboard(' out')
  note!.blur()
  await vi.waitFor(() => expect(products.rows[1]).toEqual({ code: 'B12', note: 'sold out' }))
})

test('a command pressed right after a search does not act on a result that looks the same', async () => {
  removeVariable('shop')
  const orders = ['17', '18'].map(id => ({ id, customer: 'Ann' }))
  const cancelled: string[] = []
  const shop = {
    found: new Collection(orders.slice(0, 1), { key: 'id' }),
    id: '',
    search: '',
    find() {
      this.found.rows = orders.filter(({ id }) => id === this.search)
    },
    cancel: () => void cancelled.push(shop.id),
  }
  await showPage(
    `<zov:inputText value="#{shop.search}" valueChangeListener="#{shop.find}"/>
    <zov:listView var="order" value="#{shop.found.collectionModel}">
      <zov:listItem>
        <zov:outputText value="#{order.id} #{order.customer}"/>
        <zov:commandButton text="Cancel" actionListener="#{shop.cancel}">
          <zov:setPropertyListener from="#{order.id}" to="#{shop.id}"/>
        </zov:commandButton>
      </zov:listItem>
    </zov:listView>`,
    { beans: { shop } },
  )
  await vi.waitFor(() => expect(findAll('.zov-commandButton')).toHaveLength(1))
  const input = find('input')
  await typeInto(input, '18')
  await finger.tap(find('.zov-commandButton'))
  await vi.waitFor(() => expect(names()).toEqual(['18 AnnCancel']))
  // The next search waits for the command to end.
  await typeInto(input, '0')
  input.blur()
  await vi.waitFor(() => expect(names()).toEqual([]))
  expect(cancelled).toEqual([])
})

test.for([
  ['a collection', '#{work.tasks.collectionModel}', false],
  ['a plain list', '#{work.tasks.rows}', false],
  ['a collection, in one request', '#{work.tasks.collectionModel}', true],
  ['a plain list, in one request', '#{work.tasks.rows}', true],
] as const)('a tapped row is passed on with its values: %s', async ([, value, isBatch]) => {
  removeVariable('work')
  const tasks = new Collection(
    ['Ann', 'Bob'].map(name => ({ name, note: null })),
    { key: 'name' },
  )
  const work = { tasks, chosen: null }
  modes.useBatchProcessing = isBatch
  const container = await showPage(
    `<zov:listView var="task" value="${value}">
      <zov:listItem>
        <zov:setPropertyListener from="#{task}" to="#{work.chosen}"/>
        <zov:outputText value="#{task.name}"/>
      </zov:listItem>
    </zov:listView>
    <zov:outputText id="chosen" value="#{work.chosen.name}"/>`,
    { beans: { work } },
  )
  await vi.waitFor(() => expect(findAll('.zov-listItem')).toHaveLength(2))
  await finger.tap(findAll('.zov-listItem')[1]!)
  await vi.waitFor(() => expect(work.chosen).toEqual({ name: 'Bob', note: null }))
  expect(JSON.stringify(container.requests)).not.toContain('Ann')
  modes.useBatchProcessing = false
  await vi.waitFor(() => expect(find('#chosen').textContent).toBe('Bob'))
})

test.for([false, true])(
  'a tap passes on the value that the user sees although the rows move meanwhile, with batch processing: %s',
  async isBatch => {
    removeVariable('work')
    const work = { tasks: [{ name: 'Ann' }, { name: 'Bob' }], chosen: '' }
    modes.useBatchProcessing = isBatch
    const container = await showPage(
      `<zov:listView var="task" value="#{work.tasks}">
        <zov:listItem><zov:setPropertyListener from="#{task.name}" to="#{work.chosen}"/></zov:listItem>
      </zov:listView>`,
      { beans: { work } },
    )
    await vi.waitFor(() => expect(findAll('.zov-listItem')).toHaveLength(2))
    container.delay = 50
    container.requests.length = 0
    await finger.tap(findAll('.zov-listItem')[1]!)
    await vi.waitFor(() => expect(container.requests).toHaveLength(1), { interval: 1 })
    container.change(() => work.tasks.unshift({ name: 'Cid' }))
    await vi.waitFor(() => expect(work.chosen).toBe('Bob'))
    modes.useBatchProcessing = false
  },
)

test.for([false, true])(
  'a tap changes its row and then passes on the new value, with batch processing: %s',
  async isBatch => {
    removeVariable('work')
    const work = { tasks: [{ state: 'open' }], last: '' }
    modes.useBatchProcessing = isBatch
    await showPage(
      `<zov:listView var="task" value="#{work.tasks}">
        <zov:listItem>
          <zov:outputText value="#{task.state}"/>
          <zov:setPropertyListener from="done" to="#{task.state}"/>
          <zov:setPropertyListener from="#{task.state}" to="#{work.last}"/>
        </zov:listItem>
      </zov:listView>`,
      { beans: { work } },
    )
    await vi.waitFor(() => expect(names()).toEqual(['open']))
    await finger.tap(find('.zov-listItem'))
    await vi.waitFor(() => expect(work.last).not.toBe(''))
    expect(work.last).toBe('done')
    modes.useBatchProcessing = false
  },
)

test.for([
  ['the key of its row', 'work.tasks.collectionModel', '#{task.rowKey}', 'b]'],
  ['null for what its row lacks', 'work.tasks.rows', '#{task.phone}', null],
  ['null for what its row lacks, whose variable hides a bean', 'task.tasks.rows', '#{task.phone}', null],
  ['what it has just written', 'work.tasks.collectionModel', '#{work.rowKey}', 'b]'],
  ['the value of a row that a method has returned', 'work.find()', '#{task.id}', 'b]'],
  ['a whole row that a method has returned', 'work.find()', '#{task}', { id: 'b]' }],
])('with batch processing, a tap passes on %s', async ([, rows, from, passed]) => {
  for (const name of ['work', 'task']) removeVariable(name)
  const tasks = new Collection([{ id: 'a' }, { id: 'b]' }], { key: 'id' })
  const work = { tasks, chosen: '', rowKey: 'a', find: () => tasks.rows }
  modes.useBatchProcessing = true
  await showPage(
    `<zov:listView var="task" value="#{${rows}}">
      <zov:listItem styleClass="#{work.rowKey}">
        <zov:setPropertyListener from="#{task.id}" to="#{work.rowKey}"/>
        <zov:setPropertyListener from="${from}" to="#{work.chosen}"/>
      </zov:listItem>
    </zov:listView>`,
    { beans: { work, task: work } },
  )
  await vi.waitFor(() => expect(findAll('.zov-listItem')).toHaveLength(2))
  await finger.tap(findAll('.zov-listItem')[1]!)
  await vi.waitFor(() => expect(work.chosen).toEqual(passed))
  modes.useBatchProcessing = false
})

test('a tap on a control in a row does not open the row, but a tap on a read-only field does', async () => {
  const open = vi.fn()
  await showPage(
    `<zov:listView id="list" var="row" value="#{kitchen.orders}">
      <zov:listItem actionListener="#{kitchen.open}">
        <zov:inputText label="Table" value="#{row.table}"/>
        <zov:inputText label="Waiter" disabled="true"/>
        <zov:goLink text="Recipe" disabled="true"/>
        <zov:commandButton text="Cancel" disabled="true"/>
        <zov:inputText label="Guest" readOnly="true" value="Ann"/>
      </zov:listItem>
    </zov:listView>`,
    { beans: { kitchen: { orders: [{ table: 7 }], open } } },
  )
  await vi.waitFor(() => expect(find('input')).not.toBe(null))
  const [table, waiter] = findAll('input') as [HTMLElement, HTMLElement]
  const inert = [waiter, find('.zov-goLink'), find('.zov-commandButton')]
  for (const control of [table, find('label'), ...inert]) await finger.tap(control)
  expect(findAll('.zov-listItem-selected')).toEqual([])
  await finger.tap(find('.readOnlyLabel'))
  await vi.waitFor(() => expect(open).toHaveBeenCalledOnce())
})

test('the user can continue to read and type when the rows of a list with dividers change', async () => {
  removeVariable('shop')
  const goods = Array.from({ length: 60 }, (_, at) => ({
    name: `Ware ${at}`,
    kind: at < 20 ? 'Food' : 'Tools',
  }))
  const shop = { goods }
  const container = await showPage(
    `<zov:listView id="list" var="ware" value="#{shop.goods}" dividerAttribute="kind" showDividerCount="true"
        maxRows="100" collapsibleDividers="true" inlineStyle="height: 300px; overflow-y: auto">
      <zov:listItem><zov:inputText value="#{ware.name}"/></zov:listItem>
    </zov:listView>`,
    { beans: { shop } },
  )
  await vi.waitFor(() => expect(findAll('input')).toHaveLength(60))
  const input = findAll('input')[30] as HTMLInputElement
  input.scrollIntoView({ block: 'center' })
  input.focus()
  await userEvent.keyboard('{End}!')
  const dividers = () => findAll('.zov-listView-divider')
  const [food, tools] = dividers()
  const place = () => Math.round(input.getBoundingClientRect().top)
  const before = place()
  const more = ['Tea', 'Jam', 'Salt'].map(name => ({ name, kind: 'Drinks' }))
  container.change(() => (shop.goods = [...more, ...goods.slice(1)]))
  await vi.waitFor(() => expect(dividers()).toHaveLength(3))
  expect([place(), input.value, document.activeElement]).toEqual([before, 'Ware 30!', input])
  expect(dividers().slice(1)).toEqual([food, tools])
  expect(dividers().map(divider => divider.textContent)).toEqual(['Drinks3', 'Food19', 'Tools40'])

  container.write('#{shop.goods[21].kind}', 'Tools')
  await vi.waitFor(() => expect(tools!.textContent).toBe('Tools41'))
  expect([place(), document.activeElement]).toEqual([before, input])
})

test('a list stays where the user has scrolled it although its method returns no rows for a moment', async () => {
  removeVariable('shelf')
  const rows = people(100)
  const shelf = { rows, count: 100, find: () => shelf.rows }
  const container = await showPage(
    `<zov:view>
      <zov:outputText value="#{shelf.count}"/>
      <zov:listView var="row" value="#{shelf.find()}" inlineStyle="height: 300px; overflow: auto" id="list">
        <zov:listItem><zov:outputText value="#{row.name}"/></zov:listItem>
      </zov:listView>
    </zov:view>`,
    { beans: { shelf } },
  )
  await vi.waitFor(() => expect(findAll('.zov-listItem')).not.toHaveLength(0))
  find('#list').scrollTop = 200
  container.lag = () => 400
  for (const now of [[], rows]) {
    container.change(() => Object.assign(shelf, { rows: now, count: now.length }))
    await new Promise(resolve => setTimeout(resolve, 30))
  }
  await new Promise(resolve => setTimeout(resolve, 700))
  expect(find('#list').scrollTop).toBe(200)
})

test('a field in which the user is typing keeps its text when an older web view moves it', async () => {
  useOlderWebView()
  removeVariable('store')
  const container = await showPage(
    `<zov:listView var="ware" value="#{store.goods}">
      <zov:listItem styleClass="#{store.look}"><zov:inputText value="#{ware.name}"/></zov:listItem>
    </zov:listView>`,
    { beans: { store: { look: 'new', goods: [{ name: 'Tea' }] } } },
  )
  await vi.waitFor(() => expect(findAll('input')).toHaveLength(1))
  const input = find('input') as HTMLInputElement
  await typeInto(input, ' and J')
  container.write('#{store.look}', 'old')
  await vi.waitFor(() => expect(find('.old')).not.toBe(null))
  await userEvent.keyboard('am')
  expect([document.activeElement, input.value]).toEqual([input, 'Tea and Jam'])
  expect(container.requests.filter(({ method }) => method === 'setValue')).toEqual([])
  input.blur()
  await vi.waitFor(() => expect(container.read('#{store.goods[0].name}')).toBe('Tea and Jam'))
})

test('a field sends its text when an older web view moves it into a group that is folded', async () => {
  useOlderWebView()
  removeVariable('shelf')
  const goods = ['Food', 'Food', 'Tools'].map(kind => ({ kind, name: 'Tea' }))
  const container = await showPage(
    `<zov:listView var="ware" value="#{shelf.goods}" dividerAttribute="kind" collapsibleDividers="true">
      <zov:listItem><zov:inputText value="#{ware.name}"/></zov:listItem>
    </zov:listView>`,
    { beans: { shelf: { goods } } },
  )
  await vi.waitFor(() => expect(findAll('input')).toHaveLength(3))
  findAll('.zov-listView-divider button')[1]!.click()
  await typeInto(find('input'), ' and Jam')
  container.write('#{shelf.goods[0].kind}', 'Tools')
  await vi.waitFor(() => expect(container.read('#{shelf.goods[0].name}')).toBe('Tea and Jam'))
})

test('a divider shows whether its group is open, and folds it by keyboard', async () => {
  await showList(people(12), 'dividerAttribute="name" dividerMode="firstLetter" collapsibleDividers="true"')
  const button = find('.zov-listView-divider button')
  button.focus()
  for (const [isOpen, height] of [
    ['true', 44],
    ['false', 0],
    ['true', 44],
  ] as const) {
    expect(button.ariaExpanded).toBe(isOpen)
    expect(find('.zov-listItem').offsetHeight).toBe(height)
    await userEvent.keyboard('{Enter}')
  }
})

test('the first new row gets the focus when the last rows are loaded by keyboard', async () => {
  await showList(people(12), 'fetchSize="10"')
  loadMore().focus()
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(loadMore()).toBe(null))
  expect(document.activeElement!.textContent).toBe('B10')
})
