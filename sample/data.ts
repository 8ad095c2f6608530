export interface Customer {
  id: string
  name: string
  street: string
  city: string
  phone: string
  /** With invoices that are not paid: no further orders for now. */
  isOnHold?: boolean
}

export interface Product {
  sku: string
  name: string
  unit: string
  price: number
}

export interface PlacedOrder {
  number: string
  customer: string
  month: string
  date: string
  total: string
}

const CUSTOMERS = [
  ['Alder & Finch', '12 Harbour Street', 'Bristol', '0117 496 0112'],
  ['Bakewell Hotel', '3 Station Road', 'Derby', '01332 496 014'],
  ['Café Lumen', '48 King Street', 'Manchester', '0161 496 0733'],
  ['Dunmore Catering', '7 Quay Lane', 'Liverpool', '0151 496 0281'],
  ['Eastgate Kitchen', '90 Eastgate', 'Leeds', '0113 496 0854'],
  ['Fernhill School', 'Fernhill Drive', 'York', '01904 496 027'],
  ['Greenwood Market', '21 Mill Lane', 'Sheffield', '0114 496 0390'],
  ['Harrow Deli', '5 High Street', 'Harrow', '020 7946 0518'],
  ['Ivy House', '33 Park Avenue', 'Bath', '01225 496 061'],
  ['Juniper & Rye', '16 Canal Walk', 'Birmingham', '0121 496 0947'],
  ["O'Neil's Tavern", '2 Bridge Street', 'Chester', '01244 496 075'],
  ['Riverside Canteen', '101 Mersey Way', 'Stockport', '0161 496 0602'],
]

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
]

export const customers = CUSTOMERS.map(
  ([name, street, city, phone], at) =>
    ({ id: `C${101 + at}`, name, street, city, phone, isOnHold: name === 'Bakewell Hotel' }) as Customer,
)

export const products = PRODUCTS.map(
  ([name, unit, price], at) => ({ sku: `P-${10 + at}`, name, unit, price }) as Product,
)

export function createOrder(number: number, customer: string, day: Date, total: number): PlacedOrder {
  return {
    number: String(number),
    customer,
    month: day.toLocaleDateString('en-GB', { month: 'long', year: 'numeric' }),
    date: day.toLocaleDateString('en-GB', { day: 'numeric', month: 'short' }),
    total: `£${total.toFixed(2)}`,
  }
}

/** The latest comes first. */
export const placedOrders = Array.from({ length: 64 }, (_, at) => {
  const { name } = customers[(at * 5) % customers.length]!
  const { price } = products[(at * 7) % products.length]!
  return createOrder(5064 - at, name, new Date(2026, 8, 1 - 2 * at), price * (2 + (at % 9)))
})

/** The items that have all words of a text in what is known of them. */
export function findAll<Item extends object>(items: Item[], text: string): Item[] {
  const words = text.toLowerCase().split(' ')
  return items.filter(item => {
    const known = Object.values(item).join(' ').toLowerCase()
    return words.every(word => known.includes(word))
  })
}
