import { type Customer, customers, find } from './data.ts'

/** Where an order begins: the user types what he remembers of a customer. */
export class CustomerSearch {
  search = ''

  get found(): Customer | undefined {
    return find(customers, this.search)
  }
}
