import { Collection, ValidationException } from '#container'
import { customers, type Product, products } from './data.ts'

interface OrderLine extends Product {
  quantity: number
}

/** The order that the user is taking. It lives as long as the task flow `order`. */
export class OrderBean {
  customerId = ''
  productSku = products[0]!.sku
  readonly products = products.map(({ name, sku }) => ({ label: name, value: sku }))
  readonly lines = new Collection<OrderLine>([], { key: 'sku' })
  #quantity = 1

  get customerName(): string {
    return customers.find(({ id }) => id === this.customerId)?.name ?? ''
  }

  get quantity(): number {
    return this.#quantity
  }

  set quantity(quantity: number) {
    if (!(Number.isInteger(quantity) && quantity > 0)) {
      throw new ValidationException('Enter a whole number of 1 or more.')
    }
    this.#quantity = quantity
  }

  get total(): number {
    return this.lines.rows.reduce((total, { price, quantity }) => total + price * quantity, 0)
  }

  addLine(): void {
    const product = products.find(({ sku }) => sku === this.productSku)!
    const line = this.lines.rows.find(({ sku }) => sku === product.sku)
    if (line) line.quantity += this.quantity
    else this.lines.rows.push({ ...product, quantity: this.quantity })
    this.quantity = 1
  }

  /** Answers with the outcome that the task flow goes on with. */
  submit(): string {
    if (!this.lines.rows.length) throw new ValidationException('Add a product first.')
    return 'submitted'
  }
}
