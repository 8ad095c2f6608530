import type { Collection } from './collection.ts'

/** Describes an application to its Java layer. All properties are optional. */
export interface Application {
  name?: string
  vendor?: string
  version?: string
  id?: string
  /** The features that the user can open. */
  features?: Feature[]
  /** The page that lists the features. It opens after the login; without it, the first feature opens. */
  springboard?: Feature
  /** Rejects a login by throwing an error, whose message is shown to the user. */
  login?(username: string, password: string, tenant: string): void
  /** Objects that expressions refer to by name: `#{order.total}`. */
  beans?: Record<string, unknown>
  /** The classes that task flows name in `managed-bean-class`. Their static methods can also be called. */
  classes?: Record<string, BeanClass>
  /** What `#{bindings...}` refers to: by the path of each page, its objects by name. */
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
  /** The page or the task flow (`flows/orders.xml#orders`) that the feature starts with. */
  file: string
}

export type BeanClass = new () => object
