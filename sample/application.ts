import { type Application, Collection } from '#container'
import { customers } from './data.ts'
import { OrderBean } from './order-bean.ts'

/** Order taking for a field sales force: what stands behind the pages in `orders`. */
export const application: Application = {
  name: 'Field Sales',
  vendor: 'Sample Company',
  version: '1.0',
  id: 'com.example.fieldsales',

  features: [{ id: 'orders', name: 'Orders', root: 'orders', file: 'pages/customers.xml' }],

  login(_username, password) {
    if (password !== 'welcome') throw new Error('The user name or the password is wrong.')
  },

  classes: { 'com.example.fieldsales.OrderBean': OrderBean },

  bindings: {
    'pages/customers.xml': { customers: new Collection(customers, { key: 'id' }) },
  },

  bundles: {
    'com.example.fieldsales.Texts': {
      ADD: 'Add to order',
      CANCEL: 'Cancel',
      CUSTOMERS: 'Customers',
      ORDER: 'Order',
      PRODUCT: 'Product',
      QUANTITY: 'Quantity',
      SUBMIT: 'Submit',
      TOTAL: 'Total',
    },
  },
}
