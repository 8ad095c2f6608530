import { Collection } from '#container'
import { type Customer, database } from '../database.ts'
import { type OrderRow, toRow } from '../orders/orders.ts'

/** The customers of the user's territory, and the one that he has opened. */
export class Customers {
  search = ''
  selectedId = ''
  /** What the page of a customer shows: "contact", "terms" or "orders". */
  section = 'contact'
  /** The number of the order that the user has taken last. */
  lastOrder = ''

  /** Those that have all words of the search in their name, address or phone number. */
  get list(): Collection<Customer> {
    const words = this.search.toLowerCase().split(' ')
    const found = database.customers.filter(({ name, street, city, phone }) => {
      const known = [name, street, city, phone].join(' ').toLowerCase()
      return words.every(word => known.includes(word))
    })
    found.sort((one, other) => one.name.localeCompare(other.name))
    return new Collection(found, { key: 'id' })
  }

  get count(): number {
    return this.list.rows.length
  }

  get selected(): Customer | undefined {
    return database.customers.find(({ id }) => id === this.selectedId)
  }

  /** Those of the opened customer. */
  get orders(): Collection<OrderRow> {
    const orders = database.orders.filter(({ customerId }) => customerId === this.selectedId)
    return new Collection(orders.map(toRow), { key: 'number' })
  }

  get hasOrders(): boolean {
    return this.orders.rows.length > 0
  }
}
