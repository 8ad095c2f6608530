/**
 * What expressions need from the model layer. The model is built on expressions and provides this when it loads, so
 * that imports go in one direction only.
 */
export interface LocalModel {
  isJavaAvailable(): boolean
  /** Returns the value of a root variable, such as the current row of a list, or undefined if there is none. */
  getVariable(name: string): unknown
  /** Returns the path of the list element that a root variable stands for, or undefined for any other variable. */
  getPlace(name: string): string | undefined
  /** Expands a name that begins with the alias of a row, such as "_3.name". */
  uncompressReference(name: string): string
  /** Creates an iterator that is positioned before the first row of a collection. */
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
  /** Returns the path of the row or, if `compressed`, its short alias. */
  getAlias(compressed?: boolean): string
}
