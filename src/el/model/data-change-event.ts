import type { Provider } from './collection-model.ts'

/** What the Java layer has changed in its model. */
export interface DataChangeEvent {
  /** Values by name, a path without "#{" and "}". */
  variableChanges?: Record<string, unknown> | null
  /** Changes of collections by the path of the collection binding. */
  providerChanges?: Record<string, ProviderChange> | null
}

export interface ProviderChange {
  /** Attributes of the collection as a whole. */
  columnAttributes?: Record<string, unknown> | null
  /** Rows by key. */
  providers?: {
    create?: Record<string, Provider> | null
    update?: Record<string, Provider> | null
    remove?: Record<string, unknown> | null
  } | null
}

/** Brings the cache in step with the Java layer and tells the listeners. The native container calls it. */
export function processDataChangeEvent(_event: DataChangeEvent): void {
  throw new Error('not built yet')
}
