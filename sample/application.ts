import type { Application } from '#container'
import { catalogue } from './catalogue/catalogue.ts'
import { Customers } from './customers/customers.ts'
import { NewCustomer } from './customers/new-customer.ts'
import { NewOrder } from './customers/new-order.ts'
import { loadDatabase } from './database.ts'
import { DeliveryWishes } from './delivery/delivery-wishes.ts'
import { Gallery } from './gallery/gallery.ts'
import { Home } from './home/home.ts'
import { maps } from './maps/maps.ts'
import { Orders } from './orders/orders.ts'
import { sales } from './sales/sales.ts'
import { texts } from './texts/index.ts'

/**
 * An application that takes orders for a field sales force. Start reading here: each feature has a folder with its
 * pages and task flows in `public_html`, and the beans behind them next to it. Pages refer to beans by the names below.
 * The smallest feature is `delivery`, with one page and one bean.
 */
export const application: Application = {
  name: 'Field Sales',
  vendor: 'Sample Company',
  version: '1.0',
  id: 'com.example.fieldsales',

  springboard: { id: 'home', name: 'Field Sales', root: 'home', file: 'pages/home.xml' },
  features: [
    {
      id: 'customers',
      name: texts.CUSTOMERS,
      icon: '/images/customers.svg',
      root: 'customers',
      file: 'pages/customers.xml',
    },
    {
      id: 'orders',
      name: texts.ORDERS,
      icon: '/images/orders.svg',
      root: 'orders',
      file: 'pages/orders.xml',
    },
    {
      id: 'delivery',
      name: texts.DELIVERY,
      icon: '/images/delivery.svg',
      root: 'delivery',
      file: 'pages/delivery.xml',
    },
    {
      id: 'catalogue',
      name: texts.CATALOGUE,
      icon: '/images/catalogue.svg',
      root: 'catalogue',
      file: 'pages/catalogue.xml',
    },
    { id: 'sales', name: texts.SALES, icon: '/images/sales.svg', root: 'sales', file: 'pages/sales.xml' },
    { id: 'maps', name: texts.MAPS, icon: '/images/maps.svg', root: 'maps', file: 'pages/maps.xml' },
  ],

  includes: [
    { file: '../../css/sample.css', type: 'StyleSheet' },
    { file: '../../chart-style.js', type: 'JavaScript' },
  ],

  /**
   * The sample has its own map server, which only finds addresses in the towns of `src/map-services/towns.ts`. Without
   * these two settings, street maps come from Google Maps.
   */
  configuration: { mapProvider: 'quorixmaps', kartexUrl: 'map-server' },

  login(_username, password) {
    if (password !== 'welcome') throw new Error(texts.LOGIN_REFUSED)
    loadDatabase()
  },

  /** These beans live as long as the feature is open. */
  beans: {
    catalogue,
    customers: new Customers(),
    delivery: new DeliveryWishes(),
    gallery: new Gallery(),
    home: new Home(),
    maps,
    orders: new Orders(),
    sales,
  },

  /** Task flows create their own instances of these classes. */
  classes: {
    'com.example.fieldsales.NewCustomer': NewCustomer,
    'com.example.fieldsales.NewOrder': NewOrder,
  },

  bundles: { 'com.example.fieldsales.Texts': texts },
}
