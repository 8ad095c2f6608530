import { getTaskFlowStack } from '../context.ts'
import { getTaskFlowDefinition, isTaskFlowDocument } from '../metadata/documents.ts'
import { logicalViewIdToActivityId, TaskFlowId } from '../metadata/ids.ts'
import type { TaskFlowDefinition } from '../metadata/task-flow.ts'
import { findRules } from './find-case.ts'

/** Returns the pages to which an outcome can lead from the view on screen, as far as the rules alone tell. */
export function findNextPages(): string[] {
  const { definition, view } = getTaskFlowStack().current
  if (!view) return []
  const from = logicalViewIdToActivityId(definition.id, view.viewId)
  const targets = findRules(definition.controlFlowRules, from).flatMap(rule => rule.targets)
  return [...new Set(targets)].flatMap(id => findPage(definition, id) ?? [])
}

/** Returns the page with which a feature probably begins: its entry point, or the first view if that is a task flow. */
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
