import { ValidationException } from './wire.ts'

/** What the web view reads of the values that were checked on this side, by expression text. */
export class ValidationScope {
  /** Read, but never written: a setter that may refuse them has not seen them yet. */
  unsetList: string[] = []
  validList: string[] = []
  invalidList = new Map<string, { name: string; value: string }[]>()

  noteRead(expression: string): void {
    const known = [this.unsetList, this.validList, [...this.invalidList.keys()]]
    if (!known.some(list => list.includes(expression))) this.unsetList = [...this.unsetList, expression]
  }

  noteWrite(expression: string, error?: unknown): void {
    this.unsetList = this.unsetList.filter(text => text !== expression)
    this.validList = this.validList.filter(text => text !== expression)
    this.invalidList.delete(expression)
    if (!error) this.validList.push(expression)
    if (error instanceof ValidationException) {
      this.invalidList.set(expression, [{ name: error.severity, value: error.message }])
    }
  }

  clear(): void {
    this.unsetList = []
    this.validList = []
    this.invalidList.clear()
  }
}
