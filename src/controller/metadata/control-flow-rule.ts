export const DEFAULT_TRANSITION = 'slide'

export interface ControlFlowCase {
  /** The outcome that selects the case; null makes it the default case of its rule. */
  outcome: string | null
  /** An expression that must be true for the case to apply. */
  guardCondition: string | null
  targetActivityId: string | null
  transition: string
}

/** Defines what follows the outcomes of one activity, or of all activities that match a pattern such as "edit*". */
export class ControlFlowRule {
  readonly fromActivityId: string
  readonly #cases: ControlFlowCase[]

  constructor(fromActivityId: string, cases: ControlFlowCase[]) {
    this.fromActivityId = fromActivityId
    this.#cases = cases
  }

  /** The activities to which the cases lead. */
  get targets(): string[] {
    return this.#cases.flatMap(each => each.targetActivityId ?? [])
  }

  /** Returns the case for the outcome, or else the default case. */
  getControlFlowCase(outcome: string | null): ControlFlowCase | undefined {
    return (
      this.#cases.find(each => each.outcome === outcome) ??
      this.#cases.findLast(each => each.outcome === null)
    )
  }

  /** Adds the cases of a later rule for the same activity. They replace existing cases for the same outcome. */
  addControlFlowCases(cases: ControlFlowCase[]): void {
    for (const added of cases) {
      const index = this.#cases.findIndex(each => each.outcome === added.outcome)
      if (index < 0) this.#cases.push(added)
      else this.#cases[index] = added
    }
  }
}
