import { Collection, ValidationException } from '#container'
import { type Customer, database, type OrderLine } from '../database.ts'
import { sumUp } from '../orders/orders.ts'
import { texts } from '../texts/index.ts'

/** The order that the user is taking. Lives as long as the task flow `newOrder`. */
export class NewOrder {
  customerId = ''
  /** The product to add or remove. */
  sku = database.products[0]!.sku
  /** Empty until the order has been submitted. */
  number = ''
  readonly products = database.products.map(({ sku, name, unit }) => ({
    label: `${name}, ${unit}`,
    value: sku,
  }))
  readonly lines = new Collection<OrderLine>([], { key: 'sku' })
  #quantity = 1

  get customer(): Customer | undefined {
    return database.customers.find(({ id }) => id === this.customerId)
  }

  get quantity(): number {
    return this.#quantity
  }

  set quantity(quantity: number) {
    if (!(Number.isInteger(quantity) && quantity > 0)) throw new ValidationException(texts.WHOLE_NUMBER)
    this.#quantity = quantity
  }

  get total(): number {
    return sumUp(this.lines.rows)
  }

  get isEmpty(): boolean {
    return this.lines.rows.length === 0
  }

  get isLarge(): boolean {
    return this.total >= 500
  }

  addLine(): void {
    const { sku, quantity } = this
    const line = this.lines.rows.find(line => line.sku === sku)
    if (line) line.quantity += quantity
    else this.lines.rows.push({ ...database.products.find(product => product.sku === sku)!, quantity })
    this.quantity = 1
  }

  removeLine(): void {
    this.lines.remove(this.sku)
  }

  /** Returns the outcome with which the task flow continues. */
  submit(): string {
    if (this.isEmpty) throw new ValidationException(texts.ADD_PRODUCT_FIRST)
    const { customerId, lines } = this
    this.number = String(Number(database.orders[0]!.number) + 1)
    database.orders.unshift({
      number: this.number,
      customerId,
      date: new Date().toISOString(),
      lines: lines.rows,
    })
    return 'submitted'
  }
}
