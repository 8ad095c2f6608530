import { Collection } from '#container'
import { database } from '../database.ts'

const { products } = database

/** The products that the user shows to customers. */
export const catalogue = {
  products: new Collection(products, { key: 'sku' }),
  teas: new Collection(
    products.filter(({ unit }) => unit === '100 bags'),
    { key: 'sku' },
  ),
}
