import { type Customer, database } from '../database.ts'
import { daysFromNow } from '../dates.ts'

/** The data that the user enters for a new customer. Lives as long as the task flow `newCustomer`. */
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

  /** Returns the outcome with which the task flow continues. */
  save(): string {
    database.customers.push({ ...this })
    return 'saved'
  }
}
