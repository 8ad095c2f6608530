import { uuid } from '#base'
import { LogUtil } from './log.ts'

/** One shown view. Going to the same view again makes a new item; going back to it finds this one. */
export class ViewHistoryItem {
  readonly itemId = uuid()
  readonly viewId: string
  /** The page document, relative to the feature's "public_html" folder. */
  readonly zovPage: string
  /** The transition that led here, and that plays in reverse when the view is left by back navigation. */
  readonly transitionType: string
  readonly backNavigationValid: boolean

  constructor(viewId: string, zovPage: string, transitionType: string, backNavigationValid = true) {
    this.viewId = viewId
    this.zovPage = zovPage
    this.transitionType = transitionType
    this.backNavigationValid = backNavigationValid
  }
}

/** Hears which view instance is current, so that state kept for one view follows the history. */
export interface ViewHistoryListener {
  setQvContextInstance(item: ViewHistoryItem, newInstance: boolean): void
  removeQvContextInstance(item: ViewHistoryItem): void
}

let listener: ViewHistoryListener | undefined

export function registerViewHistoryListener(registered: ViewHistoryListener): void {
  listener = registered
}

/** Makes the view instance current. */
export function selectView(item: ViewHistoryItem, newInstance: boolean): void {
  LogUtil.fine(`TAVOc: setting QvContextInstance, newInstance=${newInstance}.`)
  listener?.setQvContextInstance(item, newInstance)
}

/** Gives the view instance up for good. */
export function dropView(item: ViewHistoryItem): void {
  LogUtil.fine('TAVOc: removing QvContextInstance.')
  listener?.removeQvContextInstance(item)
}
