import { createExampleData } from './example-data.ts'

export interface Customer {
  id: string
  name: string
  street: string
  city: string
  phone: string
  website: string
  creditLimit: number
  paymentDays: number
  nextVisit: string
  contractEnd: string
  closingTime: string
  notes: string
  /** With invoices that are not paid: no further orders for now. */
  isOnHold: boolean
}

export interface Product {
  sku: string
  name: string
  unit: string
  price: number
}

export interface OrderLine extends Product {
  quantity: number
}

export interface Order {
  number: string
  customerId: string
  date: string
  lines: OrderLine[]
}

/** How a customer wants the goods to come. */
export interface DeliveryWish {
  time: string
  /** 1 is Monday. */
  days: number[]
  absence: string
  products: string[]
  inParts: boolean
  invoiceByMail: boolean
}

export interface Database {
  products: Product[]
  customers: Customer[]
  /** The latest comes first. */
  orders: Order[]
  /** By the customer's id. */
  deliveryWishes: Record<string, DeliveryWish>
}

const KEY = 'field-sales'
const stored = sessionStorage.getItem(KEY)

/** The device's database. Each feature opens as a page of its own and finds here what the others have left. */
export const database: Database = stored ? JSON.parse(stored) : createExampleData()

addEventListener('pagehide', () => sessionStorage.setItem(KEY, JSON.stringify(database)))

/** Gets the data anew, as an application does from its server when the user has logged in. */
export function loadDatabase(): void {
  Object.assign(database, createExampleData())
}
