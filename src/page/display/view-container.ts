import { applyCovers } from './covers.ts'

/**
 * Creates a view container, which holds one page. It has the class "new" while it is being prepared, "current" on
 * screen, and "old" when it is removed. During a transition it may have the class "showing".
 */
export function createViewContainer(path: string): HTMLElement {
  const container = document.createElement('div')
  container.className = 'zov-view-container new'
  container.dataset['pagename'] = path
  findBodyPage().append(container)
  applyCovers()
  return container
}

export function findCurrentContainer(): HTMLElement | null {
  return document.querySelector<HTMLElement>('#bodyPage > .zov-view-container.current')
}

/** Returns the path of the page on screen. */
export function getCurrentPageName(): string | undefined {
  return findCurrentContainer()?.dataset['pagename']
}

/** Returns the element that contains the view containers, popups and the message box. */
export function findBodyPage(): HTMLElement {
  return document.getElementById('bodyPage')!
}
