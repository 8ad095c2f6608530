/** Identifies a task flow that can be called. The feature's own unbounded flow has no such id. */
export class TaskFlowId {
  /** Relative to the feature's "public_html" folder. */
  readonly documentUri: string
  readonly localTaskFlowId: string

  constructor(documentUri: string, localTaskFlowId: string) {
    this.documentUri = documentUri
    this.localTaskFlowId = localTaskFlowId
  }

  /** Parses a reference such as "flows/order.xml#order". */
  static parse(text: string): TaskFlowId | null {
    const hash = text.indexOf('#')
    return hash > 0 ? new TaskFlowId(text.slice(0, hash), text.slice(hash + 1)) : null
  }

  toString(): string {
    return `${this.documentUri}#${this.localTaskFlowId}`
  }
}

/** Returns a name for an activity that is unique among all flows. Its binding container has the same name. */
export function getActivityPath(flow: TaskFlowId | null, activityId: string): string {
  return `${flow ?? ''}@${activityId}`
}

/** The document that defines the unbounded flow. */
export const CONFIGURATION = 'tavoc-mobile-config.xml'

/** Returns the name of an activity for messages, with a hint where the activity is defined. */
export function locateActivity(flow: TaskFlowId | null, activityId: string): string {
  const path = getActivityPath(flow, activityId)
  return flow ? path : `${path} in ${CONFIGURATION}`
}

/** Returns the id by which the page runtime knows a view. */
export function getLogicalViewId(flow: TaskFlowId | null, activityId: string): string {
  return flow ? `/${flow.localTaskFlowId}/${activityId}` : `/${activityId}`
}

/** Returns the activity of a view id, or null if the view does not belong to this flow. */
export function logicalViewIdToActivityId(flow: TaskFlowId | null, viewId: string): string | null {
  if (viewId.length < 2) return null
  if (!flow) return viewId.replace(/^\//, '')
  const prefix = getLogicalViewId(flow, '')
  return viewId.startsWith(prefix) ? viewId.slice(prefix.length) : null
}
