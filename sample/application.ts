import { type Application, Collection } from '#container'
import { catalogue } from './catalogue.ts'
import { Customers } from './customers.ts'
import { placedOrders } from './data.ts'
import { DeliveryWishes } from './delivery-wishes.ts'
import { NewCustomer } from './new-customer.ts'
import { OrderBean } from './order-bean.ts'

/** Order taking for a field sales force: what stands behind the pages in `orders`. */
export const application: Application = {
  name: 'Field Sales',
  vendor: 'Sample Company',
  version: '1.0',
  id: 'com.example.fieldsales',

  features: [
    { id: 'orders', name: 'Orders', root: 'orders', file: 'pages/customers.xml' },
    { id: 'customers', name: 'New customer', root: 'customers', file: 'pages/form.xml' },
    { id: 'delivery', name: 'Delivery', root: 'delivery', file: 'pages/delivery.xml' },
    { id: 'catalogue', name: 'Catalogue', root: 'catalogue', file: 'pages/catalogue.xml' },
  ],

  includes: [{ file: '../../css/sample.css', type: 'StyleSheet' }],

  login(_username, password) {
    if (password !== 'welcome') throw new Error('The user name or the password is wrong.')
  },

  beans: {
    catalogue,
    customers: new Customers(),
    delivery: new DeliveryWishes(),
    newCustomer: new NewCustomer(),
    orders: { placed: new Collection(placedOrders, { key: 'number' }) },
    session: { logOut: () => location.assign('login.html') },
  },

  classes: { 'com.example.fieldsales.OrderBean': OrderBean },

  bundles: {
    'com.example.fieldsales.Texts': {
      ADD: 'Add to order',
      ADDRESS: 'Address',
      BACK: 'Back',
      CALL: 'Call',
      CANCEL: 'Cancel',
      CLOSE: 'Close',
      CUSTOMERS: 'Customers',
      FIND_CUSTOMER: 'Find a customer',
      LARGE_ORDER: 'A large order',
      LARGE_ORDER_HELP: 'It ships at once. Read it out to the customer before you submit it.',
      LAST_ORDER: 'Your last order',
      LOG_OUT: 'Log out',
      ORDERS: 'Orders',
      PRODUCT: 'Product',
      QUANTITY: 'Quantity',
      SUBMIT: 'Submit',
      TAKE_ORDER: 'Take an order',
      TOTAL: 'Total',
      UNPAID: 'Unpaid invoices',
      UNPAID_HELP: 'You can take the next order once they have been paid.',
    },
  },
}
