import { Collection } from '#container'
import { type Customer, customers, findAll, type PlacedOrder, placedOrders } from './data.ts'

/** The customers of the user's territory, and the one that he has opened. */
export class Customers {
  readonly list = new Collection<Customer>(customers, { key: 'id' })
  readonly orders = new Collection<PlacedOrder>([], { key: 'number' })
  /** What the page of a customer shows: "address" or "orders". */
  section = 'address'
  /** The number of the order that the user has taken last. */
  lastOrder: string | null = null
  #search = ''
  #selectedId = ''

  get search(): string {
    return this.#search
  }

  set search(text: string) {
    this.#search = text
    this.list.rows = findAll(customers, text)
  }

  get count(): number {
    return this.list.rows.length
  }

  get selectedId(): string {
    return this.#selectedId
  }

  set selectedId(id: string) {
    this.#selectedId = id
    this.section = 'address'
    this.orders.rows = placedOrders.filter(({ customer }) => customer === this.selected?.name)
  }

  get selected(): Customer | undefined {
    return customers.find(({ id }) => id === this.#selectedId)
  }
}
