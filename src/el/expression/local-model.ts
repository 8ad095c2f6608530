/**
 * What expressions need of the model layer. The model is built on expressions and hands this in when it loads, so
 * that imports run one way.
 */
export interface LocalModel {
  isJavaAvailable(): boolean
  /** The value of a root variable, such as the row that a list shows; absent when there is none. */
  getVariable(name: string): unknown
  /** The path of the list's element that a root variable stands for; absent for any other. */
  getPlace(name: string): string | undefined
  /** Expands a name that begins with the alias of a row, such as "_3.name". */
  uncompressReference(name: string): string
  /** A new iterator before the first row of a collection. */
  createIterator(collection: object): { getCachedRowCount(from: number): number }
}

export let localModel: LocalModel = {
  isJavaAvailable: () => false,
  getVariable: () => undefined,
  getPlace: () => undefined,
  uncompressReference: name => name,
  createIterator() {
    throw new Error('No model is loaded.')
  },
}

export function provideLocalModel(model: LocalModel): void {
  localModel = model
}

/** A row of a collection as expressions see it; its ".type" is the Java class name of a tree node. */
export interface RowNode {
  '.type': string
  rowKey(): unknown
  getProvider(): Record<string, unknown> | null | undefined
  getBindings(): Record<string, Record<string, unknown>> | undefined
  /** The row's path, or the short name that stands for it. */
  getAlias(compressed?: boolean): string
}
