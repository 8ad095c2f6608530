import { customers } from './data.ts'

/** What the user notes of a customer he has won. */
export class NewCustomer {
  id = ''
  name = ''
  city = ''
  phone = ''
  website = ''
  creditLimit = 1500
  discount = 2.5
  firstVisit = at(7, 10)
  contractEnd = at(365, 0)
  closingTime = at(0, 16)
  notes = ''

  /** Answers with the outcome that leads to the customer's card. */
  save(): string {
    const { name, city, phone } = this
    this.id ||= `C${101 + customers.length}`
    const known = customers.find(({ id }) => id === this.id)
    if (known) Object.assign(known, { name, city, phone })
    else customers.push({ id: this.id, name, street: '', city, phone })
    return 'saved'
  }

  /** Leads back to the form, with nothing in it. */
  startAgain(): string {
    Object.assign(this, new NewCustomer())
    return '__back'
  }
}

/** So many days from now, at the full hour. */
function at(days: number, hour: number): string {
  const date = new Date()
  date.setDate(date.getDate() + days)
  date.setHours(hour, 0, 0, 0)
  return date.toISOString()
}
