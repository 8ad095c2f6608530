import $ from 'jquery'
import { addVariable, context, removeVariable } from '#el'

/** Defines a variable while the work runs, such as a list's `var` for one row. An outer one of that name comes back. */
export function withVariable<Result>(name: string, value: unknown, work: () => Result): Result {
  const variables = context.getVariableMapper()
  const [outer, place] = [variables.resolveVariable(name), variables.resolvePlace(name)]
  addVariable(name, value)
  try {
    return work()
  } finally {
    if (outer === undefined) removeVariable(name)
    else addVariable(name, outer, place)
  }
}

/** A row variable that an element keeps for callbacks that come after rendering. */
interface StoredVariable {
  name: string
  value: unknown
}

const CLASS_AND_KEY = 'zovVar'

export function storeVariable(element: JQuery, name: string, value: unknown): void {
  element.addClass(CLASS_AND_KEY).data(CLASS_AND_KEY, { name, value })
}

/**
 * Defines the variables that the element and those around it keep; of one name, the nearest. Hand the answer to
 * {@link tearDownContext}.
 */
export function restoreContext(element: Element): StoredVariable[] {
  const holders = $(element as HTMLElement)
    .parents()
    .addBack()
    .filter(`.${CLASS_AND_KEY}`)
    .get()
  const variables: StoredVariable[] = holders.map(holder => $.data(holder, CLASS_AND_KEY))
  for (const { name, value } of variables) addVariable(name, value)
  return variables.reverse()
}

export function tearDownContext(variables: readonly StoredVariable[]): void {
  for (const { name } of variables) removeVariable(name)
}
