import { customers, products } from './data.ts'

/** How a customer wants the goods to come. */
class DeliveryWish {
  time = 'any'
  /** 1 is Monday. */
  days = [1, 4]
  absence = 'call'
  products: string[] = []
  inParts = false
  invoiceByMail = true
}

/** The user chooses a customer, then notes what he wishes. */
export class DeliveryWishes {
  customerId = customers[0]!.id
  readonly customers = customers.map(({ id, name }) => ({ label: name, value: id }))
  readonly products = products.map(({ sku, name }) => ({ label: name, value: sku }))
  readonly days = { Monday: 1, Tuesday: 2, Wednesday: 3, Thursday: 4, Friday: 5 }
  readonly #wishes = new Map(customers.map(({ id }) => [id, new DeliveryWish()]))

  get wish(): DeliveryWish {
    return this.#wishes.get(this.customerId)!
  }
}
