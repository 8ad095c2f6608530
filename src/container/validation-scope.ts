import { type Json, ValidationException } from './wire.ts'

/** What the web view reads of the values that were checked on this side, by expression text. */
export class ValidationScope {
  /** Read, but never written: a setter that may refuse them has not seen them yet. */
  unsetList: string[] = []
  validList: string[] = []
  invalidList = new Map<string, { name: string; value: string }[]>()
  /** What the model had when it refused another value. */
  readonly #kept = new Map<string, string>()

  noteRead(expression: string): void {
    const known = [this.unsetList, this.validList, [...this.invalidList.keys()]]
    if (!known.some(list => list.includes(expression))) this.unsetList = [...this.unsetList, expression]
  }

  noteWrite(expression: string): void {
    this.#forget(expression)
    this.validList.push(expression)
  }

  noteFailure(expression: string, error: unknown, kept: Json): void {
    this.#forget(expression)
    if (!(error instanceof ValidationException)) return
    this.invalidList.set(expression, [{ name: error.severity, value: error.message }])
    this.#kept.set(expression, JSON.stringify(kept))
  }

  /** A refused value is no longer wrong once the model has another one of its own. */
  forgetMended(read: (expression: string) => Json): void {
    for (const [expression, kept] of this.#kept) {
      if (JSON.stringify(read(expression)) !== kept) this.#forget(expression)
    }
  }

  #forget(expression: string): void {
    this.unsetList = this.unsetList.filter(text => text !== expression)
    this.validList = this.validList.filter(text => text !== expression)
    this.invalidList.delete(expression)
    this.#kept.delete(expression)
  }

  clear(): void {
    this.unsetList = []
    this.validList = []
    this.invalidList.clear()
    this.#kept.clear()
  }
}
