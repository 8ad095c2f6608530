import { uuid } from '#base'

/** One shown view. Going to the same view again makes a new item; going back to it finds this one. */
export class ViewHistoryItem {
  readonly itemId = uuid()
  readonly viewId: string
  /** The page document, relative to the feature's "public_html" folder. */
  readonly zovPage: string
  /** The transition that led here, and that plays in reverse when the view is left by back navigation. */
  readonly transitionType: string
  backNavigationValid = true

  constructor(viewId: string, zovPage: string, transitionType: string) {
    this.viewId = viewId
    this.zovPage = zovPage
    this.transitionType = transitionType
  }
}

/** Hears which view instance is current, so that state kept for one view follows the history. */
export interface ViewHistoryListener {
  setQvContextInstance(item: ViewHistoryItem, newInstance: boolean): void
  removeQvContextInstance(item: ViewHistoryItem): void
}

export function registerViewHistoryListener(_listener: ViewHistoryListener): void {
  throw new Error('not built yet')
}
