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
  readonly rows = new Collection(
    ['Apples', 'Apricots', 'Bananas', 'Blackcurrants', 'Cherries'].map(name => ({ name })),
    { key: 'name' },
  )
  section = 'one'

  /** The rows keep their order. The list only shows what dragging looks like. */
  move(): void {}
}
