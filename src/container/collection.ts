export interface CollectionOptions<Row> {
  /** The property that identifies a row. */
  key: keyof Row & string
  /** How many rows are sent to the web view at a time. */
  rangeSize?: number
  /** The properties of columns that expressions can read, such as `row.bindings.name.label`. */
  columns?: { [Column in keyof Row]?: Record<string, unknown> }
}

/**
 * The rows of a list, a chart or a map. The web view receives them one range at a time, and is notified of every row
 * that changes. `rows` may be modified and replaced freely. A row that the web view creates is a plain record.
 */
export class Collection<Row extends object = Record<string, unknown>> {
  rows: Row[]
  currentRow: Row | null
  readonly #options: CollectionOptions<Row>

  constructor(rows: Row[], options: CollectionOptions<Row>) {
    this.rows = rows
    this.currentRow = rows[0] ?? null
    this.#options = options
  }

  /** What a page binds its list to: `#{bindings.orders.collectionModel}`. */
  get collectionModel(): CollectionModel {
    return new CollectionModel(this)
  }

  get IterBinding() {
    return { RangeSize: this.rangeSize }
  }

  get rangeSize(): number {
    return this.#options.rangeSize ?? 25
  }

  get columns(): Record<string, unknown> {
    return this.#options.columns ?? {}
  }

  get key(): string {
    return this.#options.key
  }

  keyOf(row: Row): string {
    return String(row[this.key as keyof Row])
  }

  indexOf(key: unknown): number {
    return this.rows.findIndex(row => this.keyOf(row) === String(key))
  }

  /**
   * Returns the range that starts with a row or, for "previous", ends with it. Without a row: the first or last one.
   */
  range(direction: string, key?: unknown): Row[] {
    const at = this.indexOf(key)
    if (direction === 'next') return this.rows.slice(Math.max(at, 0)).slice(0, this.rangeSize)
    return this.rows.slice(0, at < 0 ? undefined : at + 1).slice(-this.rangeSize)
  }

  setCurrentRow(key: unknown): void {
    const row = this.rows[this.indexOf(key)]
    if (!row) throw new Error(`There is no row "${key}".`)
    this.currentRow = row
  }

  /** Inserts a new row before the current one, or appends it, and makes it the current one. */
  create(currentKey: unknown, values: Row, insert: boolean): void {
    const at = insert ? this.indexOf(currentKey) : -1
    this.rows.splice(at < 0 ? this.rows.length : at, 0, values)
    this.currentRow = values
  }

  remove(key: unknown): void {
    const at = this.indexOf(key)
    if (at < 0) throw new Error(`There is no row "${key}".`)
    const [removed] = this.rows.splice(at, 1)
    if (this.currentRow === removed) this.currentRow = this.rows[Math.min(at, this.rows.length - 1)] ?? null
  }
}

/** Gives expressions access to the rows of a collection. */
export class CollectionModel {
  readonly collection: Collection<any>

  constructor(collection: Collection<any>) {
    this.collection = collection
  }

  get treeNodeBindings() {
    const { collection } = this
    const providers = new Rows(collection.rows.map(row => [collection.keyOf(row), row]))
    const hidden = collection.rows.length - providers.size
    if (hidden > 0)
      console.error(`${hidden} rows are hidden, because others have the same "${collection.key}".`)
    return { keys: [...providers.keys()], providers, columnBindings: collection.columns }
  }
}

class Rows extends Map<string, object> {
  override get(key: string): object {
    if (!this.has(key)) throw new Error(`There is no row "${key}".`)
    return super.get(key)!
  }
}
