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
  /** Whether invoices are unpaid. Until they are paid, the customer cannot order. */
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

/** How a customer wants goods to be delivered. */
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
  /** The latest order comes first. */
  orders: Order[]
  /** By the id of the customer. */
  deliveryWishes: Record<string, DeliveryWish>
}

const KEY = 'field-sales'
const stored = sessionStorage.getItem(KEY)

/** The database of the device. Each feature opens as a page of its own and finds the data of the others here. */
export const database: Database = stored ? JSON.parse(stored) : createExampleData()

addEventListener('pagehide', () => sessionStorage.setItem(KEY, JSON.stringify(database)))

/** Resets the data. An application would load them from its server when the user has logged in. */
export function loadDatabase(): void {
  Object.assign(database, createExampleData())
}
