import type { Collection } from './collection.ts'

/** What an application gives its Java layer. Everything in it may be left out. */
export interface Application {
  name?: string
  vendor?: string
  version?: string
  id?: string
  /** What the user can open. */
  features?: Feature[]
  /** The page that offers the features. It opens after the login; without it, the first feature does. */
  springboard?: Feature
  /** Refuses a login by throwing an error, whose message the user sees. */
  login?(username: string, password: string, tenant: string): void
  /** Objects that expressions reach by name: `#{order.total}`. */
  beans?: Record<string, unknown>
  /** The classes that task flows name in `managed-bean-class`. Their static methods can be called as well. */
  classes?: Record<string, BeanClass>
  /** What `#{bindings...}` means on a page: the page's path, then the names. */
  bindings?: Record<string, Record<string, Collection<any> | object>>
  /** Message bundles by base name, for the tag `loadBundle`. */
  bundles?: Record<string, Record<string, string>>
  /** `#{applicationScope.configuration...}` */
  configuration?: Record<string, unknown>
  /** `#{preferenceScope...}` */
  preferences?: Record<string, unknown>
  /** Style sheets and scripts of the application that every feature loads. */
  includes?: { file: string; type: 'StyleSheet' | 'JavaScript' }[]
}

export interface Feature {
  id: string
  name: string
  icon?: string
  image?: string
  /** The folder that holds the feature's `public_html`. */
  root: string
  /** The page or the task flow (`flows/orders.xml#orders`) that the feature begins with. */
  file: string
}

export type BeanClass = new () => object
