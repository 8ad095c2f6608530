import { Collection } from '#container'
import { type Customer, database } from '../database.ts'
import { type OrderRow, toRow } from '../orders/orders.ts'

/** The customers in the user's territory, and the one that is open. */
export class Customers {
  search = ''
  selectedId = ''
  /** The visible section of the customer page: "contact", "terms" or "orders". */
  section = 'contact'
  /** The number of the last order that the user took. */
  lastOrder = ''

  /** The customers whose name, address or phone number contains all words of the search. */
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

  /** The orders of the open customer. */
  get orders(): Collection<OrderRow> {
    const orders = database.orders.filter(({ customerId }) => customerId === this.selectedId)
    return new Collection(orders.map(toRow), { key: 'number' })
  }

  get hasOrders(): boolean {
    return this.orders.rows.length > 0
  }
}
