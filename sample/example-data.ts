import type { Customer, Database, Order, Product } from './database.ts'
import { daysFromNow } from './dates.ts'

const CUSTOMERS = [
  ['Alder & Finch', '12 Harbour Street', 'Bristol', '0117 496 0112', 'www.alder.example'],
  ['Bakewell Hotel', '3 Station Road', 'Derby', '01332 496 014', 'www.bakewell.example'],
  ['Café Lumen', '48 King Street', 'Manchester', '0161 496 0733', 'www.lumen.example'],
  ['Dunmore Catering', '7 Quay Lane', 'Liverpool', '0151 496 0281', 'www.dunmore.example'],
  ['Eastgate Kitchen', '90 Eastgate', 'Leeds', '0113 496 0854', 'www.eastgate.example'],
  ['Fernhill School', 'Fernhill Drive', 'York', '01904 496 027', 'www.fernhill.example'],
  ['Greenwood Market', '21 Mill Lane', 'Sheffield', '0114 496 0390', 'www.greenwood.example'],
  ['Harrow Deli', '5 High Street', 'Harrow', '020 7946 0518', 'www.harrowdeli.example'],
  ['Ivy House', '33 Park Avenue', 'Bath', '01225 496 061', 'www.ivyhouse.example'],
  ['Juniper & Rye', '16 Canal Walk', 'Birmingham', '0121 496 0947', 'www.juniper.example'],
  ["O'Neil's Tavern", '2 Bridge Street', 'Chester', '01244 496 075', 'www.oneils.example'],
  ['Riverside Canteen', '101 Mersey Way', 'Stockport', '0161 496 0602', 'www.riverside.example'],
] as const

const PRODUCTS = [
  ['Arabica beans, dark roast', '1 kg', 18.9],
  ['Arabica beans, light roast', '1 kg', 19.5],
  ['Espresso blend', '1 kg', 17.25],
  ['Decaffeinated beans', '1 kg', 21],
  ['Earl Grey', '100 bags', 9.8],
  ['English breakfast', '100 bags', 8.4],
  ['Peppermint', '100 bags', 7.95],
  ['Drinking chocolate', '2 kg', 24.6],
  ['Oat drink', '12 × 1 l', 16.2],
  ['Paper cups, 250 ml', '1,000', 42],
  ['Lids, 250 ml', '1,000', 23.5],
  ['Wooden stirrers', '5,000', 19.9],
] as const

/** Creates the data that the company's server would send. */
export function createExampleData(): Database {
  const products = PRODUCTS.map(([name, unit, price], at) => ({ sku: `P-${10 + at}`, name, unit, price }))
  const customers = CUSTOMERS.map(
    ([name, street, city, phone, website], at): Customer => ({
      id: `C${101 + at}`,
      name,
      street,
      city,
      phone,
      website,
      creditLimit: 1500 + 250 * (at % 4),
      paymentDays: 15 * (1 + (at % 3)),
      nextVisit: daysFromNow(1 + at, 9 + (at % 7)),
      contractEnd: daysFromNow(90 + 30 * at),
      closingTime: daysFromNow(0, 15 + (at % 4)),
      notes: '',
      isOnHold: name === 'Bakewell Hotel',
    }),
  )
  const orders = Array.from({ length: 64 }, (_, at) => createOrder(at, customers, products))
  return { products, customers, orders, deliveryWishes: {} }
}

/** Creates the order that is `at` places before the latest one. */
function createOrder(at: number, customers: Customer[], products: Product[]): Order {
  const chosen = products.filter((_, product) => (product + at) % (3 + (product % 7)) === 0)
  // Every order has at least one line.
  if (chosen.length === 0) chosen.push(products[at % products.length]!)
  const lines = chosen.map((product, line) => ({ ...product, quantity: 1 + ((at + line) % 6) }))
  return {
    number: String(5064 - at),
    customerId: customers[(at * 5) % customers.length]!.id,
    date: daysFromNow(-1 - 2 * at, 11),
    lines,
  }
}
