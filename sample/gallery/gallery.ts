import { Collection } from '#container'

const FILLED = {
  text: 'Bakewell Hotel',
  date: '2026-12-24',
  days: 14,
  isWanted: true,
  one: 'a',
  many: ['a', 'c'],
}
const EMPTY = { text: '', date: '', days: 0, isWanted: false, one: '', many: [] }

const createRows = () =>
  new Collection(
    ['Apples', 'Apricots', 'Bananas', 'Blackcurrants', 'Cherries'].map(name => ({ name })),
    { key: 'name' },
  )

/** The data of the gallery: every field in each state, and some rows. */
export class Gallery {
  readonly states = new Collection(
    [
      { name: 'Filled', ...FILLED },
      { name: 'Required', ...EMPTY, required: true },
      { name: 'Read only', ...FILLED, readOnly: true },
      { name: 'Disabled', ...FILLED, disabled: true },
    ],
    { key: 'name' },
  )
  readonly rows = createRows()
  readonly sorted = createRows()
  section = 'one'

  /** Moves a row before another one or, if there is none, to the end. */
  move({ rowKeyMoved, rowKeyInsertedBefore }: { rowKeyMoved: string; rowKeyInsertedBefore?: string }): void {
    const { rows } = this.sorted
    const moved = rows.splice(this.sorted.indexOf(rowKeyMoved), 1)
    const at = this.sorted.indexOf(rowKeyInsertedBefore)
    rows.splice(at < 0 ? rows.length : at, 0, ...moved)
  }
}
