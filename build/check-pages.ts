import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { DOMParser, type Element as XmlElement } from '@xmldom/xmldom'
import resources from '../src/components/zov-resources.json' with { type: 'json' }
import type { ControlFlowRule } from '../src/controller/metadata/control-flow-rule.ts'
import { TaskFlowId } from '../src/controller/metadata/ids.ts'
import { parseTaskFlow, textOf } from '../src/controller/metadata/parse-task-flow.ts'
import type { TaskFlowDefinition } from '../src/controller/metadata/task-flow.ts'
import { findRules } from '../src/controller/routing/find-case.ts'
import { isBackOutcome } from '../src/controller/routing/go-back.ts'
import { Framework, Level } from '../src/el/core/logging.ts'
import { bundles } from '../src/el/core/message-bundles.ts'
import { parse as parseExpression } from '../src/el/expression/parser.ts'
import TAVOInfoBundle from '../src/resource/TAVOInfoBundle.json' with { type: 'json' }
import { readTagList, type TagList } from './tag-list.ts'

// Has the words for syntax errors.
Object.assign(bundles, { TAVOInfoBundle })

/**
 * Finds mistakes in the pages and task flows of a feature: tags and attributes that do not exist, references to missing
 * popups, validation groups, outcomes and the like. `files` has the texts of its "public_html" folder by path. Each
 * mistake begins with its file and, in pages, its line.
 */
export function findMistakes(files: Record<string, string>, tags: TagList): string[] {
  const mistakes: string[] = []
  const pages = new Map<string, XmlElement>()
  const flows: TaskFlowDefinition[] = []
  for (const [file, text] of Object.entries(files)) {
    try {
      const root = parse(text)
      if (FLOWS.test(root.localName!)) {
        flows.push(...readFlows(file, root))
        mistakes.push(...checkTexts(root).map(mistake => `${file}:${mistake}`))
      }
      // Other documents, such as data for scripts, have no prefix.
      else if (root.prefix) pages.set(file, root)
    } catch (error) {
      const { message, locator } = error as Error & { locator?: { lineNumber: number } }
      mistakes.push(`${file}:${locator?.lineNumber}: ${message}`)
    }
  }
  for (const flow of flows) {
    mistakes.push(...checkFlow(flow, flows, files).map(mistake => `${flow.id!.documentUri}: ${mistake}`))
  }
  for (const [file, root] of pages) {
    const found = checkPage(root, tags, findRulesOfPage(flows, `/${file}`))
    mistakes.push(...found.map(mistake => `${file}:${mistake}`))
  }
  return mistakes
}

/** Parses a document. Throws on every mistake that browsers reject, though the parser would continue after most. */
function parse(content: string): XmlElement {
  const text = content.replace(/^\uFEFF/, '') // editors on Windows put a byte order mark there
  const complaints: Error[] = []
  const complain = (message: string, lineNumber: number) =>
    complaints.push(Object.assign(new Error(message), { locator: { lineNumber } }))
  // The parser accepts a bare "&" as text.
  const single = text.replace(/<!\[CDATA\[.*?\]\]>|<!--.*?-->/gs, blankOut).search(/&(?!#?\w+;)/)
  if (single >= 0) complain('"&" has to be written as "&amp;"', text.slice(0, single).split('\n').length)
  const parser = new DOMParser({
    onError: (_level, message, { locator }: { locator: { lineNumber: number } }) =>
      complain(message, locator.lineNumber),
  })
  const root = parser.parseFromString(text, 'text/xml').documentElement!
  if (complaints[0]) throw complaints[0]
  return root
}

const blankOut = (part: string) => part.replaceAll('&', ' ')

/** The root elements of documents with task flows. */
const FLOWS = /^(tavoc-mobile-config|task-flow-definition)$/

function readFlows(file: string, root: XmlElement): TaskFlowDefinition[] {
  const flows = [root, ...root.getElementsByTagName('task-flow-definition')]
  // The parser's element has all members of a browser's `Element` that are read here.
  return flows.map(flow =>
    parseTaskFlow(new TaskFlowId(file, flow.getAttribute('id') ?? ''), flow as unknown as Element),
  )
}

/** Returns the invalid expressions in the elements of a task-flow document. */
function checkTexts(root: XmlElement): string[] {
  return [...root.getElementsByTagName('*')].flatMap(element => {
    const text = textOf(element as unknown as Element) ?? ''
    const mistake = text.includes('#{') && findSyntaxError(text)
    return mistake ? [`${element.lineNumber}: ${mistake}`] : []
  })
}

/** Returns what a flow refers to and the feature lacks. */
function checkFlow(flow: TaskFlowDefinition, flows: TaskFlowDefinition[], files: object): string[] {
  const rules = [...flow.controlFlowRules.values()]
  const ids = rules.flatMap(({ fromActivityId, targets }) => [fromActivityId, ...targets])
  const lost = ids.filter(id => !id.includes('*') && !flow.activities.has(id))
  const { defaultActivityId: first } = flow
  return [
    ...(first && !flow.activities.has(first) ? [`the default activity "${first}" does not exist`] : []),
    ...[...new Set(lost)].map(id => `a rule speaks of "${id}", and no activity has this id`),
    ...[...flow.activities.values()].flatMap(activity => {
      if (activity.type === 'view') {
        const { page } = activity
        return page && !(page.slice(1) in files) ? [`there is no page ${page}`] : []
      }
      if (activity.type !== 'task-flow-call' || !activity.taskFlowReference) return []
      // Only the running application knows which flow this calls.
      if (activity.dynamicTaskFlowReference) return []
      const { taskFlowReference: reference } = activity
      const called = flows.find(({ id }) => String(id) === reference.replace(/^\//, ''))
      if (!called) return [`there is no task flow ${reference}`]
      return (['inputParameters', 'returnValues'] as const).flatMap(kind => {
        const names = called[kind].map(({ name }) => name)
        const unknown = activity[kind].filter(({ name }) => !names.includes(name))
        return unknown.map(({ name }) => `"${name}" is none of the ${KINDS[kind]} of ${reference}`)
      })
    }),
  ]
}

const KINDS = { inputParameters: 'input parameters', returnValues: 'return values' }

/** Returns the rules for the views that show a page, or those for all views if no flow shows it. */
function findRulesOfPage(flows: readonly TaskFlowDefinition[], page: string): ControlFlowRule[] {
  const views = flows.flatMap(({ activities, controlFlowRules }) =>
    [...activities.values()].flatMap(activity =>
      activity.type === 'view' && activity.page === page ? { id: activity.id, controlFlowRules } : [],
    ),
  )
  if (views.length === 0) return flows.flatMap(({ controlFlowRules }) => findRules(controlFlowRules, null))
  return views.flatMap(({ id, controlFlowRules }) => findRules(controlFlowRules, id))
}

function checkPage(root: XmlElement, tags: TagList, rules: readonly ControlFlowRule[]): string[] {
  const elements = [root, ...root.getElementsByTagName('*')]
  const has = (tag: string, id: string) =>
    elements.some(element => element.nodeName === tag && element.getAttribute('id') === id)

  /** Returns the mistake if the attribute refers to a name that does not exist. */
  const checkName = (attribute: string, name: string): string | undefined => {
    switch (attribute) {
      case 'zov:showPopupBehavior popupId':
      case 'zov:closePopupBehavior popupId':
        return has('zov:popup', name) ? undefined : `no popup has the id "${name}"`
      case 'zov:validationBehavior group':
        return has('zov:validationGroup', name) ? undefined : `no validation group has the id "${name}"`
    }
    const isOutcome = attribute.endsWith(' action') && !isBackOutcome(name)
    const isLost = isOutcome && !rules.some(rule => rule.getControlFlowCase(name))
    return isLost ? `no rule of a task flow follows the outcome "${name}" here` : undefined
  }

  /** Returns what is wrong with an attribute. */
  const checkAttribute = (tag: string, name: string, value: string): string | undefined => {
    if (name.startsWith('xmlns')) {
      const isForTags = elements.some(({ namespaceURI }) => namespaceURI === value)
      return isForTags && !(value in resources) ? `no tags have the namespace ${value}` : undefined
    }
    // Attributes with a prefix, such as "xsi:schemaLocation", are for other tools.
    if (name.includes(':')) return undefined
    const values = tags.get(tag)!.get(name)
    if (!values) return `${tag} has no attribute "${name}"`
    if (value.includes('#{')) return findSyntaxError(value)
    const isListed = values.length === 0 || values.includes(value)
    return isListed
      ? checkName(`${tag} ${name}`, value)
      : `${name} of ${tag} cannot be "${value}", but ${values.join(', ')}`
  }

  return elements.flatMap(element => {
    const { nodeName, lineNumber, attributes } = element
    if (!tags.has(nodeName)) return [`${lineNumber}: there is no tag ${nodeName}`]
    if (/DataItem$/.test(nodeName) && !isInFacet(element)) {
      return [`${lineNumber}: ${nodeName} has to be in the facet "dataStamp"`]
    }
    const parent = element.parentNode?.nodeName ?? ''
    if (PART_OF_A_TAG.test(nodeName) && LAYOUT.test(parent)) {
      return [`${lineNumber}: ${nodeName} has no effect in ${parent}`]
    }
    return [...attributes].flatMap(({ name, value, lineNumber }) => {
      const mistake = checkAttribute(nodeName, name, value)
      return mistake ? [`${lineNumber}: ${mistake}`] : []
    })
  })
}

/** These belong to the text, field or command that contains them. */
const PART_OF_A_TAG = /^zov:(convert|validationBehavior)/
const LAYOUT = /^zov:(view|facet|panel|popup|iterator|validationGroup|rowLayout|cellFormat)/

function isInFacet(element: XmlElement): boolean {
  const parent = element.parentNode
  return parent?.nodeName === 'zov:facet' || (parent !== null && isInFacet(parent as XmlElement))
}

function findSyntaxError(expression: string): string | undefined {
  try {
    parseExpression(expression)
    return undefined
  } catch (error) {
    return (error as Error).message
  }
}

/** Checks each feature of the sample. */
function checkSample(): string[] {
  const tags = readTagList(readFileSync('TAGS.md', 'utf8'))
  const folders = readdirSync('sample').map(name => join('sample', name, 'public_html'))
  return folders.filter(existsSync).flatMap(folder => {
    const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    const documents = files.filter(file => file.endsWith('.xml'))
    // Pages and flows refer to each other with slashes, on Windows too.
    const texts = documents.map(file => [
      file.replaceAll('\\', '/'),
      readFileSync(join(folder, file), 'utf8'),
    ])
    return findMistakes(Object.fromEntries(texts), tags).map(mistake => join(folder, mistake))
  })
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  Framework.init(new Level('OFF', Number.POSITIVE_INFINITY)) // syntax errors are reported here
  const mistakes = checkSample()
  for (const mistake of mistakes) console.error(mistake)
  if (mistakes.length > 0) process.exitCode = 1
}
