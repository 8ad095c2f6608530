import { getTaskFlowDefinition, isTaskFlowDocument } from '../metadata/documents.ts'
import { TaskFlowId } from '../metadata/ids.ts'
import type { TaskFlowDefinition } from '../metadata/task-flow.ts'

/** The page that a feature is likely to begin with: its entry point, or the first view of the task flow there. */
export function guessFirstPage(entryPoint: string): string | null {
  if (!isTaskFlowDocument(entryPoint)) return entryPoint
  const id = TaskFlowId.parse(entryPoint)
  const definition = id && getTaskFlowDefinition(id)
  return definition && findPage(definition, definition.defaultActivityId ?? '')
}

function findPage({ activities }: TaskFlowDefinition, activityId: string): string | null {
  const activity = activities.get(activityId)
  return activity?.type === 'view' ? activity.page : null
}
