import { type Json, ValidationException } from './wire.ts'

/** The validation state that the web view reads as `validationScope`. Values are identified by their expressions. */
export class ValidationScope {
  /** Values that were read but not written yet, so that no setter has had the chance to reject them. */
  unsetList: string[] = []
  validList: string[] = []
  invalidList = new Map<string, { name: string; value: string }[]>()
  /** The values that the model kept when it rejected others, as JSON. */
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

  /** Clears the errors of expressions whose value the model itself has changed since then. */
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
