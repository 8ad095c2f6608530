import { Collection, ValidationException } from '#container'
import {
  type Customer,
  createOrder,
  customers,
  findAll,
  type Product,
  placedOrders,
  products,
} from './data.ts'

interface OrderLine extends Product {
  quantity: number
}

/** The order that the user is taking. It lives as long as the task flow `order`. */
export class OrderBean {
  customerId = ''
  search = ''
  /** Known once the order has been submitted. */
  number = ''
  readonly lines = new Collection<OrderLine>([], { key: 'sku' })
  #quantity = 1

  get customer(): Customer | undefined {
    return customers.find(({ id }) => id === this.customerId)
  }

  get product(): Product | undefined {
    return findAll(products, this.search)[0]
  }

  get quantity(): number {
    return this.#quantity
  }

  set quantity(value: number | string) {
    const quantity = Number(value)
    if (!(Number.isInteger(quantity) && quantity > 0)) {
      throw new ValidationException('Enter a whole number of 1 or more.')
    }
    this.#quantity = quantity
  }

  get total(): number {
    return this.lines.rows.reduce((total, { price, quantity }) => total + price * quantity, 0)
  }

  get isLarge(): boolean {
    return this.total >= 500
  }

  addLine(): void {
    const { product, quantity } = this
    if (!product) throw new ValidationException('Choose a product first.')
    const line = this.lines.rows.find(({ sku }) => sku === product.sku)
    if (line) line.quantity += quantity
    else this.lines.rows.push({ ...product, quantity })
    this.quantity = 1
  }

  /** Answers with the outcome that the task flow goes on with. */
  submit(): string {
    if (!this.lines.rows.length) throw new ValidationException('Add a product first.')
    const number = Number(placedOrders[0]!.number) + 1
    placedOrders.unshift(createOrder(number, this.customer!.name, new Date(), this.total))
    this.number = String(number)
    return 'submitted'
  }
}
