/**
 * Animates the change from one view to the next. Resolves at the end, when the next container has the class "current",
 * and the leaving one has the class "old" and has been removed from the document.
 */
type TransitionHandler = (current: JQuery, next: JQuery, isBack: boolean) => PromiseLike<unknown>

const handlers = new Map<string, TransitionHandler>()

export function registerTransitionHandler(name: string, handler: TransitionHandler): void {
  handlers.set(name, handler)
}

export function getTransitionHandler(name: string): TransitionHandler | undefined {
  return handlers.get(name)
}
