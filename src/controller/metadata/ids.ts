/** Where a task flow that can be called is defined. The feature's own unbounded flow has no such id. */
export class TaskFlowId {
  /** Relative to the feature's "public_html" folder. */
  readonly documentUri: string
  readonly localTaskFlowId: string

  constructor(documentUri: string, localTaskFlowId: string) {
    this.documentUri = documentUri
    this.localTaskFlowId = localTaskFlowId
  }

  /** Reads "flows/order.xml#order". */
  static parse(text: string): TaskFlowId | null {
    const hash = text.indexOf('#')
    return hash > 0 ? new TaskFlowId(text.slice(0, hash), text.slice(hash + 1)) : null
  }

  toString(): string {
    return `${this.documentUri}#${this.localTaskFlowId}`
  }
}

/** Names an activity among those of all flows; also the binding container in which the activity runs. */
export function getActivityPath(flow: TaskFlowId | null, activityId: string): string {
  return `${flow ?? ''}@${activityId}`
}

/** The document of the unbounded flow. */
export const CONFIGURATION = 'tavoc-mobile-config.xml'

/** Tells whoever reads a message where to look for the activity. */
export function locateActivity(flow: TaskFlowId | null, activityId: string): string {
  const path = getActivityPath(flow, activityId)
  return flow ? path : `${path} in ${CONFIGURATION}`
}

/** The id under which the page runtime knows a view. */
export function getLogicalViewId(flow: TaskFlowId | null, activityId: string): string {
  return flow ? `/${flow.localTaskFlowId}/${activityId}` : `/${activityId}`
}

/** The activity behind a view id, or null when the view is none of this flow's. */
export function logicalViewIdToActivityId(flow: TaskFlowId | null, viewId: string): string | null {
  if (viewId.length < 2) return null
  if (!flow) return viewId.replace(/^\//, '')
  const prefix = getLogicalViewId(flow, '')
  return viewId.startsWith(prefix) ? viewId.slice(prefix.length) : null
}
