import { type DeliveryWish, database } from '../database.ts'
import { language } from '../texts/index.ts'

/** The user chooses a customer, then enters the wishes of that customer. */
export class DeliveryWishes {
  customerId = database.customers[0]!.id
  readonly customers = database.customers.map(({ id, name }) => ({ label: name, value: id }))
  readonly products = database.products.map(({ sku, name }) => ({ label: name, value: sku }))
  readonly days = [1, 2, 3, 4, 5].map(day => ({ label: nameOfDay(day), value: day }))

  get wish(): DeliveryWish {
    return (database.deliveryWishes[this.customerId] ??= {
      time: 'any',
      days: [1, 4],
      absence: 'call',
      products: [],
      inParts: false,
      invoiceByMail: true,
    })
  }
}

/** The first of January 2024 was a Monday. */
function nameOfDay(day: number): string {
  return new Date(2024, 0, day).toLocaleDateString(language, { weekday: 'long' })
}
