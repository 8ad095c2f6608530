/**
 * Moves from one view to the next and resolves when that is over: the new container then has the class "current",
 * the leaving one "old" and is out of the document.
 */
type TransitionHandler = (current: JQuery, next: JQuery, isBack: boolean) => PromiseLike<unknown>

const handlers = new Map<string, TransitionHandler>()

export function registerTransitionHandler(name: string, handler: TransitionHandler): void {
  handlers.set(name, handler)
}

export function getTransitionHandler(name: string): TransitionHandler | undefined {
  return handlers.get(name)
}
