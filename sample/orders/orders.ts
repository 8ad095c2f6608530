import { Collection } from '#container'
import { database, type Order, type OrderLine } from '../database.ts'
import { language } from '../texts/index.ts'

/** All orders, and the one that is open. */
export class Orders {
  selectedNumber = ''

  get list(): Collection<OrderRow> {
    return new Collection(database.orders.map(toRow), { key: 'number' })
  }

  get selected(): OrderRow | undefined {
    const selected = database.orders.find(({ number }) => number === this.selectedNumber)
    return selected && toRow(selected)
  }
}

/** An order with everything else that pages show about it. */
export interface OrderRow extends Order {
  customer: string
  /** The list has a divider for each month. */
  month: string
  total: number
}

export function toRow(order: Order): OrderRow {
  return {
    ...order,
    customer: database.customers.find(({ id }) => id === order.customerId)!.name,
    month: new Date(order.date).toLocaleDateString(language, {
      month: 'long',
      year: 'numeric',
      calendar: 'gregory', // as everywhere on the pages
    }),
    total: sumUp(order.lines),
  }
}

export function sumUp(lines: OrderLine[]): number {
  return lines.reduce((total, { price, quantity }) => total + price * quantity, 0)
}
