import { whenIdle } from '#base'
import { findNextPages, ViewHistory } from '#controller'
import { loadPageDocument } from '../document/page-document.ts'

/**
 * Reads the pages that the user can go to from the view on screen, with their scripts: one after the other, while he
 * looks at it and the phone is idle.
 */
export function prepareNextPages(): void {
  const shown = ViewHistory.peek()
  const pages = findNextPages()
  const prepare = () => {
    const page = shown === ViewHistory.peek() && pages.shift()
    // One that cannot be read is told of when the user wants to see it.
    if (page) loadPageDocument(page).always(() => whenIdle(prepare))
  }
  whenIdle(prepare)
}
