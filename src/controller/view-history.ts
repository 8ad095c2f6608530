import { uuid } from '#base'
import { LogUtil } from './log.ts'

/** A view that has been shown. Going to the same view again creates a new item, while going back reuses this one. */
export class ViewHistoryItem {
  readonly itemId = uuid()
  readonly viewId: string
  /** The page document, relative to the feature's "public_html" folder. */
  readonly zovPage: string
  /** The transition that led to this view. It runs in reverse when the user goes back from it. */
  readonly transitionType: string
  readonly backNavigationValid: boolean

  constructor(viewId: string, zovPage: string, transitionType: string, backNavigationValid = true) {
    this.viewId = viewId
    this.zovPage = zovPage
    this.transitionType = transitionType
    this.backNavigationValid = backNavigationValid
  }
}

/** Notified when another view instance becomes current, so that the state of each view follows the history. */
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

/** Removes the view instance. */
export function dropView(item: ViewHistoryItem): void {
  LogUtil.fine('TAVOc: removing QvContextInstance.')
  listener?.removeQvContextInstance(item)
}
