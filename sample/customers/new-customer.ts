import { type Customer, database } from '../database.ts'
import { daysFromNow } from '../dates.ts'

/** What the user enters of a customer he has won. It lives as long as the task flow `newCustomer`. */
export class NewCustomer implements Customer {
  id = `C${101 + database.customers.length}`
  name = ''
  street = ''
  city = ''
  phone = ''
  website = ''
  creditLimit = 1500
  paymentDays = 30
  nextVisit = daysFromNow(7, 10)
  contractEnd = daysFromNow(365)
  closingTime = daysFromNow(0, 16)
  notes = ''
  isOnHold = false

  /** Answers with the outcome that the task flow goes on with. */
  save(): string {
    database.customers.push({ ...this })
    return 'saved'
  }
}
