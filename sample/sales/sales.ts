import { Collection } from '#container'
import { type Customer, database, type Order } from '../database.ts'
import { sumUp, toRow } from '../orders/orders.ts'
import { language, texts } from '../texts/index.ts'

/** The turnover of one region in one month. */
interface Turnover {
  id: string
  region: string
  month: string
  total: number
}

/** The turnover of all regions in one month, and the number of orders. */
interface Month {
  date: string
  name: string
  total: number
  orders: number
}

interface ProductSales {
  sku: string
  name: string
  price: number
  quantity: number
  total: number
}

interface CustomerSales {
  id: string
  name: string
  months: { total: number }[]
  creditUsed: number
  creditLimit: number
  unpaid: number
}

/** A country with its share of the sales abroad, in per cent. */
interface Country {
  /** The id of the country on maps. */
  id: string
  share: number
  growth: string
}

const COUNTRIES: Country[] = [
  { id: 'FRA', share: 12, growth: texts.MORE_SOLD },
  { id: 'DEU', share: 31, growth: texts.MORE_SOLD },
  { id: 'BRA', share: 8, growth: texts.LESS_SOLD },
]

const TARGET = 10_000

/** The sales of the user and their colleagues. */
class Sales {
  /** The chart on the page of the months: "bars", "lines", "areas" or "combined". */
  view = 'bars'
  selectedNumber = ''
  /** What the user is expected to sell in a month. */
  readonly monthlyTarget = 2200
  readonly countries = new Collection(COUNTRIES, { key: 'id' })
  selectedShare = 0
  #discount = 10
  #selected: string[] = []
  #soldByColleagues = 3500

  /** Colleagues report their orders at any time. */
  hearFromColleague(): void {
    this.#soldByColleagues += 120
  }

  /** The part of the target that was reached in the last 30 days, in per cent. */
  get reached(): number {
    const start = Date.now() - 30 * 24 * 60 * 60 * 1000
    const latest = database.orders.filter(({ date }) => Date.parse(date) >= start)
    return Math.round((100 * (this.#soldByColleagues + totalOf(latest))) / TARGET)
  }

  /** Rounded to whole per cent, wherever the user releases the slider. */
  get discount(): number {
    return this.#discount
  }

  set discount(discount: number) {
    this.#discount = Math.round(discount)
  }

  /** What the orders of the last 30 days, about 15, would have brought with the discount. */
  get discountedTotal(): number {
    return (totalOf(database.orders.slice(0, 15)) * (100 - this.#discount)) / 100
  }

  get turnover(): Collection<Turnover> {
    const rows = groupOrders(order => `${regionOf(order)} ${order.date.slice(0, 7)}`)
    return new Collection(
      Array.from(rows, ([id, orders]) => ({
        id,
        region: regionOf(orders[0]!),
        month: nameOfMonth(orders[0]!),
        total: totalOf(orders),
      })),
      { key: 'id' },
    )
  }

  get months(): Collection<Month> {
    const rows = groupOrders(({ date }) => date.slice(0, 7))
    return new Collection(
      Array.from(rows, ([date, orders]) => ({
        date,
        name: nameOfMonth(orders[0]!),
        total: totalOf(orders),
        orders: orders.length,
      })),
      { key: 'date' },
    )
  }

  /** Called when the user selects bars. */
  select({ selectedRowKeys }: { selectedRowKeys: string[] }): void {
    this.#selected = selectedRowKeys
  }

  get selectedTotal(): number {
    const rows = this.turnover.rows.filter(({ id }) => this.#selected.includes(id))
    return rows.reduce((sum, { total }) => sum + total, 0)
  }

  /** Called when the user selects a country on the map, or deselects it. */
  selectCountry({ selectedRowKeys }: { selectedRowKeys: string[] }): void {
    const selected = COUNTRIES.filter(({ id }) => selectedRowKeys.includes(id))
    this.selectedShare = selected.reduce((sum, { share }) => sum + share, 0)
  }

  get products(): Collection<ProductSales> {
    const lines = database.orders.flatMap(order => order.lines)
    const rows = database.products.map(({ sku, name, price }) => {
      const sold = lines.filter(line => line.sku === sku)
      const quantity = sold.reduce((sum, line) => sum + line.quantity, 0)
      return { sku, name, price, quantity, total: sumUp(sold) }
    })
    return new Collection(rows, { key: 'sku' })
  }

  /** The parts of the total: the five products with the highest sales, and all others together. */
  get shares(): Collection<{ name: string; total: number }> {
    const products = this.products.rows.toSorted((one, other) => other.total - one.total)
    const others = products.slice(5).reduce((sum, { total }) => sum + total, 0)
    return new Collection([...products.slice(0, 5), { name: texts.OTHER, total: others }], { key: 'name' })
  }

  /** Each order with its size. */
  get orders() {
    const rows = database.orders.map(order => ({
      ...toRow(order),
      region: regionOf(order),
      quantity: order.lines.reduce((sum, line) => sum + line.quantity, 0),
    }))
    return new Collection(rows, { key: 'number' })
  }

  get selectedOrder() {
    return this.orders.rows.find(({ number }) => number === this.selectedNumber)
  }

  get customers(): Collection<CustomerSales> {
    const months = [...groupOrders(({ date }) => date.slice(0, 7)).values()]
    const rows = database.customers.map(({ id, name, creditLimit, isOnHold }) => {
      const ownMonths = months.map(orders => orders.filter(({ customerId }) => customerId === id))
      return {
        id,
        name,
        creditLimit,
        months: ownMonths.map(orders => ({ total: totalOf(orders) })),
        creditUsed: Math.min(creditLimit, totalOf(ownMonths.flat())),
        unpaid: isOnHold ? 2 : 0,
      }
    })
    return new Collection(rows, { key: 'id' })
  }
}

export const sales = new Sales()

/** Groups the orders by key, from the oldest to the latest. */
function groupOrders(keyOf: (order: Order) => string): Map<string, Order[]> {
  const groups = new Map<string, Order[]>()
  for (const order of database.orders.toReversed()) {
    groups.set(keyOf(order), [...(groups.get(keyOf(order)) ?? []), order])
  }
  return groups
}

function totalOf(orders: readonly Order[]): number {
  return sumUp(orders.flatMap(order => order.lines))
}

function nameOfMonth({ date }: Order): string {
  return new Date(date).toLocaleDateString(language, { month: 'short' })
}

const SOUTH = ['Bath', 'Bristol', 'Harrow']
const MIDLANDS = ['Birmingham', 'Derby', 'Sheffield']

function regionOf({ customerId }: Order): string {
  const { city }: Customer = database.customers.find(({ id }) => id === customerId)!
  if (SOUTH.includes(city)) return texts.SOUTH
  return MIDLANDS.includes(city) ? texts.MIDLANDS : texts.NORTH
}
