import { Collection } from '#container'
import { type Customer, database } from '../database.ts'
import { sumUp } from '../orders/orders.ts'
import { language, texts } from '../texts/index.ts'

/** What a region has bought in a month. */
interface Turnover {
  id: string
  region: string
  month: string
  total: number
}

/** How the user's sales go. */
export class Sales {
  get turnover(): Collection<Turnover> {
    const rows = new Map<string, Turnover>()
    for (const { customerId, date, lines } of database.orders.toReversed()) {
      const region = regionOf(database.customers.find(({ id }) => id === customerId)!)
      const month = new Date(date).toLocaleDateString(language, { month: 'short' })
      const id = `${region} ${month}`
      const row = rows.get(id) ?? { id, region, month, total: 0 }
      row.total += sumUp(lines)
      rows.set(id, row)
    }
    return new Collection([...rows.values()], { key: 'id' })
  }
}

const SOUTH = ['Bath', 'Bristol', 'Harrow']
const MIDLANDS = ['Birmingham', 'Derby', 'Sheffield']

function regionOf({ city }: Customer): string {
  if (SOUTH.includes(city)) return texts.SOUTH
  return MIDLANDS.includes(city) ? texts.MIDLANDS : texts.NORTH
}
