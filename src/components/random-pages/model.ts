import { Collection } from '#container'
import type { Random } from '../../../test/random.ts'

const TEXTS = [
  'Ann',
  '',
  'a < b & "c"',
  "O'Neil",
  '<b>x</b>',
  '12',
  '#{m.size}',
  'שלום',
  ' padded ',
  'true',
  null,
]
const NUMBERS = [0, 1, -5, 12.5, 1234567, 42, 60, null]
const SIZES = [5, 10, 20, 47, 75, 100]
const KINDS = ['x', 'y', 'z', null]
const COLORS = ['red', '#00ff00', 'none of these', null]
const SELECTIONS = [['x'], ['x', 'z'], [], null]

type Values = Record<string, unknown>

/** The model `m` of a random page: single values, records, a plain list and a collection. */
export function createModel(random: Random) {
  const pick = <Entry>(entries: readonly Entry[]): Entry => entries[random(entries.length)]!
  const listOf = <Entry>(count: number, create: () => Entry) => Array.from({ length: count }, create)
  let lastId = 0

  const createValues = (): Values => ({
    text: pick(TEXTS),
    'Full name': pick(TEXTS),
    number: pick(NUMBERS),
    size: pick(SIZES),
    date: pick([null, new Date(Date.UTC(2026, random(12), 1 + random(28)))]),
    flag: random(2) === 0,
    kind: pick(KINDS),
    kinds: pick(SELECTIONS),
    color: pick(COLORS),
  })
  const createDetail = () => (random(4) ? createValues() : null)
  const createPart = (): Values => {
    const part: Values = { ...createValues(), id: `k${++lastId}` }
    const describe = () => `${part['text']}/${part['number']}`
    return Object.assign(part, { describe, isBig: () => Number(part['size']) > 40 })
  }
  const createRow = (): Values =>
    Object.assign(createPart(), {
      detail: createDetail(),
      rows: pick([null, [], listOf(1 + random(3), createValues)]),
      parts: new Collection(listOf(random(5), createPart), { key: 'id', rangeSize: 2 }),
    })
  const createChoices = () => KINDS.slice(0, random(4)).map(value => ({ label: `Choice ${value}`, value }))

  const m = {
    ...createValues(),
    /** Changes with everything else. Methods are only called again when the page hears of a change. */
    version: 0,
    detail: createDetail(),
    byKind: { x: createDetail(), y: createDetail(), z: null } as Values,
    choices: createChoices(),
    list: listOf(random(5), createRow) as Values[] | null,
    things: new Collection(listOf(random(8), createRow), { key: 'id', rangeSize: 3 }),
    count: () => m.list?.length ?? 0,
    describe: (value: unknown) => `<${value}>`,
    get current(): Values | null {
      return m.things.rows.find(row => row['kind'] === (m as Values)['kind']) ?? null
    },
  }

  const changeRows = (rows: Values[], create = createRow): Values[] => {
    const at = random(rows.length + 1)
    const row = rows[at]
    const changes = [
      () => rows.splice(at, 0, ...listOf(1 + random(2), create)),
      () => rows.splice(at, 1 + random(2)),
      () => rows.reverse(),
      () => rows.splice(random(rows.length), 0, ...rows.splice(at, 1)),
      () => rows.splice(0, rows.length, ...listOf(random(5), create)),
      () => row && (row['id'] = `k${++lastId}`),
      () => row && Object.assign(row, create(), { id: row['id'] }),
      () =>
        row && Object.assign(row, Object.fromEntries([pick(Object.entries(create()))]), { id: row['id'] }),
    ]
    pick(changes)()
    return rows
  }
  const changes = [
    () => Object.assign(m, Object.fromEntries([pick(Object.entries(createValues()))])),
    () => (m.detail = createDetail()),
    () => (m.byKind[pick(['x', 'y', 'z'])] = createDetail()),
    () => (m.choices = createChoices()),
    () => (m.list = random(6) ? changeRows([...(m.list ?? [])]) : null),
    () => (m.things.rows = changeRows([...m.things.rows])),
    () => {
      const parts = pick([...(m.list ?? []), ...m.things.rows])?.['parts'] as Collection | undefined
      if (parts) parts.rows = changeRows([...parts.rows], createPart)
    },
  ]
  const change = () => {
    for (let left = pick([1, 1, 2, 4]); left > 0; left--) pick(changes)()
    m.version++
  }
  return { m, change }
}
