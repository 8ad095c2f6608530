import $ from 'jquery'
import { addVariable, context, removeVariable } from '#el'

/**
 * Defines a variable while a function runs, such as a list's `var` for one row, and restores an outer one of that name.
 */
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

/** A row variable that an element stores for callbacks that run after rendering. */
interface StoredVariable {
  name: string
  value: unknown
}

const CLASS_AND_KEY = 'zovVar'

export function storeVariable(element: JQuery, name: string, value: unknown): void {
  element.addClass(CLASS_AND_KEY).data(CLASS_AND_KEY, { name, value })
}

/**
 * Defines the variables stored on the element and its ancestors, where the nearest one of a name wins. Pass the result
 * to {@link tearDownContext}.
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
