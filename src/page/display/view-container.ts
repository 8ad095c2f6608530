import { applyCovers } from './covers.ts'

/**
 * A view container holds one page. It is "new" while it is made ready, "current" on screen, and "old" when it goes;
 * a transition may have it "showing" in between.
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

/** The path of the page on screen. */
export function getCurrentPageName(): string | undefined {
  return findCurrentContainer()?.dataset['pagename']
}

/** Where view containers, popups and the message box live. */
export function findBodyPage(): HTMLElement {
  return document.getElementById('bodyPage')!
}
