export const DEFAULT_TRANSITION = 'slide'

export interface ControlFlowCase {
  /** The outcome that selects the case; null makes it the default case of its rule. */
  outcome: string | null
  /** Must be true for the case to be taken. */
  guardCondition: string | null
  targetActivityId: string | null
  transition: string
}

/** What follows the outcomes of one activity, or of all activities that match a pattern such as "edit*". */
export class ControlFlowRule {
  readonly fromActivityId: string
  readonly #cases: ControlFlowCase[]

  constructor(fromActivityId: string, cases: ControlFlowCase[]) {
    this.fromActivityId = fromActivityId
    this.#cases = cases
  }

  /** The activities that its cases lead to. */
  get targets(): string[] {
    return this.#cases.flatMap(each => each.targetActivityId ?? [])
  }

  /** The case for the outcome, else the default case. */
  getControlFlowCase(outcome: string | null): ControlFlowCase | undefined {
    return (
      this.#cases.find(each => each.outcome === outcome) ??
      this.#cases.findLast(each => each.outcome === null)
    )
  }

  /** Takes in the cases of a later rule for the same activity; they replace cases for the same outcome. */
  addControlFlowCases(cases: ControlFlowCase[]): void {
    for (const added of cases) {
      const index = this.#cases.findIndex(each => each.outcome === added.outcome)
      if (index < 0) this.#cases.push(added)
      else this.#cases[index] = added
    }
  }
}
