import { whenIdle } from '#base'
import { findNextPages, ViewHistory } from '#controller'
import { loadPageDocument } from '../document/page-document.ts'

/**
 * Loads the pages that the user can open from the current view, with their scripts, one after the other while the phone
 * is idle.
 */
export function prepareNextPages(): void {
  const shown = ViewHistory.peek()
  const pages = findNextPages()
  const prepare = () => {
    const page = shown === ViewHistory.peek() && pages.shift()
    // A page that cannot be read is reported when the user opens it.
    if (page) loadPageDocument(page).always(() => whenIdle(prepare))
  }
  whenIdle(prepare)
}
