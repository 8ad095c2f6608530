import { EMPTY, join, type Promised, readAhead, readText } from '#base'
import { addFeatureRootPrefix } from '../feature.ts'
import { LogUtil } from '../log.ts'
import { CONFIGURATION, TaskFlowId } from './ids.ts'
import { parseTaskFlow } from './parse-task-flow.ts'
import type { TaskFlowDefinition } from './task-flow.ts'

const CONFIGURATION_ELEMENT = 'tavoc-mobile-config'

/** The flows of each task-flow document that has been read, by document path and local id. */
const documents = new Map<string, Map<string, TaskFlowDefinition>>()

/** Starts to read the documents that the controller needs to find the first view. */
export function readDocumentsAhead(entryPoint: string | null): Promised {
  const entry = entryPoint ? [TaskFlowId.parse(entryPoint)?.documentUri ?? entryPoint] : []
  return join([CONFIGURATION, ...entry].map(path => readAhead(addFeatureRootPrefix(path))))
}

/** Reads the feature's configuration, which defines the unbounded flow. */
export function loadConfiguration(): TaskFlowDefinition {
  LogUtil.fine('loading bootstrap metadata ...')
  const document = readXml(CONFIGURATION, CONFIGURATION)
  if (!document) throw new Error(`bootstrap metadata document ${CONFIGURATION} is null`)
  const [element, another] = document.getElementsByTagName(CONFIGURATION_ELEMENT)
  if (!element || another) {
    throw new Error(`failed to find ${CONFIGURATION_ELEMENT} element in bootstrap metadata document`)
  }
  return parseTaskFlow(null, element)
}

/** Returns the definition of a flow. Its document is read only once, until `forgetTaskFlows` is called. */
export function getTaskFlowDefinition(id: TaskFlowId): TaskFlowDefinition {
  const path = id.documentUri
  let flows = documents.get(path)
  if (!flows) {
    const file = addFeatureRootPrefix(path)
    LogUtil.fine(`attempting to load task flow file: ${file}`)
    const document = readXml(path, String(id))
    if (!document) {
      LogUtil.severe(`failed to load task flow file ${file}`)
      throw new Error(`task flow DOM is null: ${id}`)
    }
    flows = parseTaskFlows(path, document)
    documents.set(path, flows)
  }
  const definition = flows.get(id.localTaskFlowId)
  if (!definition) throw new Error(`failed to find task flow definition: ${id}`)
  return definition
}

/** Whether an entry point is a task flow, such as "flows/order.xml#order". Otherwise it is a page. */
export function isTaskFlowDocument(entryPoint: string): boolean {
  const path = TaskFlowId.parse(entryPoint)?.documentUri ?? entryPoint
  if (documents.has(path)) return true
  const text = readFile(path)
  if (text === null) throw new Error(`failed to read entry point document ${addFeatureRootPrefix(path)}`)
  const found = text.indexOf(CONFIGURATION_ELEMENT) > 0
  if (found) documents.set(path, parseTaskFlows(path, parseXml(entryPoint, text)))
  return found
}

export function forgetTaskFlows(): void {
  documents.clear()
}

/** Parses the flows of a document, by id. If two have the same id, the first is used. */
function parseTaskFlows(path: string, document: Document): Map<string, TaskFlowDefinition> {
  const flows = new Map<string, TaskFlowDefinition>()
  for (const element of document.getElementsByTagName('task-flow-definition')) {
    const id = element.getAttribute('id')
    if (id && !flows.has(id)) flows.set(id, parseTaskFlow(new TaskFlowId(path, id), element))
  }
  return flows
}

/** Reads a document, or returns null if there is none. Errors in its text are reported with `name` in front. */
function readXml(path: string, name: string): Document | null {
  const text = readFile(path)
  if (text) return parseXml(name, text)
  LogUtil.warning(`failed to load XML for document: ${addFeatureRootPrefix(path)}`)
  return null
}

/** Reads a file synchronously. Nothing can be routed without it, and it is part of the application package. */
function readFile(path: string): string | null {
  let text: string | null = null
  readText(addFeatureRootPrefix(path), { wait: true })
    .done(read => (text = read))
    .fail(reason => reason === EMPTY && (text = ''))
  return text
}

function parseXml(name: string, text: string): Document {
  const document = new DOMParser().parseFromString(text, 'text/xml')
  // The parser returns what it understood, with an error element somewhere inside.
  const complaint = document.getElementsByTagName('parsererror')[0]
  if (!complaint) return document
  const reason = complaint.querySelector('div')?.textContent ?? complaint.textContent
  throw new Error(`${name} is not well-formed XML: ${reason?.trim()}`)
}
