import { Collection } from '#container'
import { database } from '../database.ts'

const { products } = database

/** What the user shows a customer who wants to see the goods. */
export const catalogue = {
  products: new Collection(products, { key: 'sku' }),
  teas: new Collection(
    products.filter(({ unit }) => unit === '100 bags'),
    { key: 'sku' },
  ),
}
