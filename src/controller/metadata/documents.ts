import { addFeatureRootPrefix } from '../feature.ts'
import { LogUtil } from '../log.ts'
import { TaskFlowId } from './ids.ts'
import { parseTaskFlow } from './parse-task-flow.ts'
import type { TaskFlowDefinition } from './task-flow.ts'

export const CONFIGURATION = 'tavoc-mobile-config.xml'
const CONFIGURATION_ELEMENT = 'tavoc-mobile-config'

/** The flows of each task-flow document that has been read, by document path and local id. */
const documents = new Map<string, Map<string, TaskFlowDefinition>>()

/** Reads the feature's configuration, which describes the unbounded flow. */
export function loadConfiguration(): TaskFlowDefinition {
  LogUtil.fine('loading bootstrap metadata ...')
  const text = readFile(CONFIGURATION)
  if (!text) throw new Error(`bootstrap metadata document ${CONFIGURATION} is null`)
  const [element, another] = parseXml(CONFIGURATION, text).getElementsByTagName(CONFIGURATION_ELEMENT)
  if (!element || another) {
    throw new Error(`failed to find ${CONFIGURATION_ELEMENT} element in bootstrap metadata document`)
  }
  return parseTaskFlow(null, element)
}

/** The definition of a flow. Its document is read once; `forgetTaskFlows` makes it be read again. */
export function getTaskFlowDefinition(id: TaskFlowId): TaskFlowDefinition {
  let flows = documents.get(id.documentUri)
  if (!flows) {
    const text = readFile(id.documentUri)
    if (!text) throw new Error(`task flow DOM is null: ${id}`)
    flows = addTaskFlows(id.documentUri, text)
  }
  const definition = flows.get(id.localTaskFlowId)
  if (!definition) throw new Error(`failed to find task flow definition: ${id}`)
  return definition
}

/** Whether an entry document holds task flows; otherwise it is a page. */
export function isTaskFlowDocument(path: string): boolean {
  const text = readFile(path)
  if (text === null) throw new Error(`failed to read entry point document ${addFeatureRootPrefix(path)}`)
  const found = text.indexOf(CONFIGURATION_ELEMENT) > 0
  if (found) addTaskFlows(path, text)
  return found
}

export function forgetTaskFlows(): void {
  documents.clear()
}

function addTaskFlows(path: string, text: string): Map<string, TaskFlowDefinition> {
  const flows = new Map<string, TaskFlowDefinition>()
  for (const element of parseXml(path, text).getElementsByTagName('task-flow-definition')) {
    const id = element.getAttribute('id')
    if (id && !flows.has(id)) flows.set(id, parseTaskFlow(new TaskFlowId(path, id), element))
  }
  documents.set(path, flows)
  return flows
}

/** Waits for the file: nothing can be routed without it, and it comes from the application package. */
function readFile(path: string): string | null {
  const request = new XMLHttpRequest()
  request.open('GET', addFeatureRootPrefix(path), false)
  try {
    request.send()
  } catch {
    return null
  }
  // Package files that are not served over HTTP come with status 0.
  return request.status === 0 || request.status === 200 ? request.responseText : null
}

function parseXml(path: string, text: string): Document {
  const document = new DOMParser().parseFromString(text, 'text/xml')
  // The parser delivers what it understood, with its complaint somewhere inside.
  const [complaint] = document.getElementsByTagName('parsererror')
  if (complaint) {
    const reason = complaint.querySelector('div')?.textContent ?? complaint.textContent
    throw new Error(`${path} is not well-formed XML: ${reason?.trim()}`)
  }
  return document
}
