import { expect, test, vi } from 'vitest'
import { Collection } from '#container'
import { removeVariable } from '#el'
import { createRandom } from '../../../test/random.ts'
import { showPage } from '../../page/test-support.ts'
import '../common-tags/publish.ts'
import './index.ts'

interface Task {
  id: string
  name: string
  note: string
  total: number
}

const ROUNDS = 50
const SEEDS = [1, 2, 3, 4]
const LISTS = ['#{work.tasks.collectionModel}', '#{work.tasks.rows}']

const closeMessage = () => document.querySelector<HTMLElement>(':modal [role=button], :modal button')?.click()

const nameOf = (row: Element | null | undefined) => row?.querySelector('.zov-outputText')?.textContent ?? ''

test.for(LISTS.flatMap(value => SEEDS.map(seed => [value, seed] as const)))(
  'what the user does stays with its record while rows are added, removed and changed: %s, %i',
  async ([value, seed]) => {
    const random = createRandom(seed)
    let last = 0
    const createTask = (): Task => ({ id: `k${++last}`, name: `Task ${last}`, note: '', total: 0 })
    const tasks = new Collection([1, 2, 3, 4, 5, 6].map(createTask), { key: 'id', rangeSize: 4 })
    removeVariable('work')
    const container = await showPage(
      `<zov:listView var="task" value="${value}">
        <zov:listItem>
          <zov:outputText value="#{task.name}"/>
          <zov:inputText value="#{task.note}"/>
          <zov:outputText value="#{task.total}"/>
        </zov:listItem>
      </zov:listView>`,
      { beans: { work: { tasks } } },
    )
    const findRows = () => Array.from(document.querySelectorAll<HTMLElement>('.zov-listItem'))
    await vi.waitFor(() => expect(findRows()).toHaveLength(6))
    container.lag = () => random(3) * 8

    const typed = new Map<string, string>()
    let selected = ''
    /** What may change in the model meanwhile. */
    const changes: (() => unknown)[] = [
      () => tasks.rows.splice(random(tasks.rows.length), 0, createTask()),
      () => tasks.rows.length > 2 && tasks.rows.splice(random(tasks.rows.length), 1),
      () => tasks.rows.push(...tasks.rows.splice(random(tasks.rows.length), 1)),
      () => (tasks.rows[random(tasks.rows.length)]!.id = `k${++last}`),
      () => (tasks.rows[random(tasks.rows.length)]!.total = random(100)),
    ]
    /**
     * Leaves the field. If the model has just changed the key of the row, it rejects the text and the user sees a
     * message. The text is then stored when the field is left again.
     */
    const leave = async () => {
      const input = document.activeElement as HTMLInputElement
      const name = nameOf(input.closest('.zov-listItem'))
      const isStored = () => {
        const task = tasks.rows.find(task => task.name === name)
        expect(task?.note ?? '').toBe(task ? (typed.get(name) ?? '') : '')
      }
      input.blur()
      await vi.waitFor(isStored, { timeout: 300, interval: 3 }).catch(async () => {
        closeMessage()
        const again = findRows()
          .find(row => nameOf(row) === name)!
          .querySelector('input')!
        again.focus()
        again.blur()
        await vi.waitFor(isStored, 2000)
      })
    }
    for (let round = 0; round < ROUNDS; round++) {
      // Text that was typed into a removed record cannot be stored, which causes a message.
      closeMessage()
      if (random(2)) container.change(() => changes[random(changes.length)]!())
      else {
        if (random(2)) await leave()
        const rows = findRows()
        const row = document.activeElement!.closest('.zov-listItem') ?? rows[random(rows.length)]!
        const input = row.querySelector('input')!
        input.focus()
        input.value += random(10)
        input.dispatchEvent(new Event('input'))
        typed.set(nameOf(row), input.value)
        if (random(3) === 0) {
          const tapped = rows[random(rows.length)]!
          tapped.click()
          selected = nameOf(tapped)
        }
      }
      if (random(2)) await new Promise(resolve => setTimeout(resolve, random(20)))
    }
    await leave()
    await vi.waitFor(() => {
      const shown = findRows().map(row => [
        ...Array.from(row.querySelectorAll('.zov-outputText'), text => text.textContent),
        row.querySelector('input')!.value,
        row.classList.contains('zov-listItem-selected'),
      ])
      const expected = tasks.rows.map(({ name, total, note }) => [
        name,
        String(total),
        note,
        name === selected,
      ])
      expect(shown).toEqual(expected)
    })
  },
)

test.for(SEEDS)(
  'rows stay on screen while the model changes others and ranges are loaded: %i',
  async seed => {
    const random = createRandom(seed)
    let last = 0
    const createTasks = (count: number) => Array.from({ length: count }, () => ({ id: `k${++last}` }))
    const tasks = new Collection(createTasks(100), { key: 'id', rangeSize: 5 })
    removeVariable('work')
    const container = await showPage(
      `<zov:listView var="task" value="#{work.tasks.collectionModel}">
      <zov:listItem><zov:outputText value="#{task.id}"/></zov:listItem>
    </zov:listView>`,
      { beans: { work: { tasks } } },
    )
    const findNames = () => Array.from(document.querySelectorAll('.zov-listItem'), nameOf)
    await vi.waitFor(() => expect(findNames()).toHaveLength(100))
    container.lag = () => random(4) * 5

    const lost = new Set<string>()
    const observer = new MutationObserver(records => {
      const removed = records.flatMap(({ removedNodes }) => [...removedNodes]) as Element[]
      for (const row of removed) if (!row.isConnected) lost.add(nameOf(row))
    })
    observer.observe(document.querySelector('.zov-listItem')!.parentElement!, { childList: true })
    const changes = [
      () => tasks.rows.splice(random(tasks.rows.length), 0, ...createTasks(20)),
      () => tasks.rows.splice(random(tasks.rows.length), 5),
      () => tasks.rows.reverse(),
    ]
    for (let round = 0; round < ROUNDS; round++) {
      container.change(() => changes[random(changes.length)]!())
      await new Promise(resolve => setTimeout(resolve, random(20)))
    }
    await vi.waitFor(() => expect(findNames()).toEqual(tasks.rows.map(({ id }) => id)))
    observer.disconnect()
    expect(tasks.rows.filter(({ id }) => lost.has(id))).toEqual([])
  },
)
