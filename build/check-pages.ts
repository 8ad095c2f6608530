import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { DOMParser, type Element as XmlElement } from '@xmldom/xmldom'
import type { ControlFlowRule } from '../src/controller/metadata/control-flow-rule.ts'
import { parseTaskFlow } from '../src/controller/metadata/parse-task-flow.ts'
import type { TaskFlowDefinition } from '../src/controller/metadata/task-flow.ts'
import { findRules } from '../src/controller/routing/find-case.ts'
import { readTagList, type TagList } from './tag-list.ts'

/**
 * Names what the pages of a feature say and nothing understands, with file and line: tags, attributes, and the names of
 * popups, validation groups and outcomes. The files are those of its "public_html" folder, by path.
 */
export function findMistakes(files: Record<string, string>, tags: TagList): string[] {
  const mistakes: string[] = []
  const pages = new Map<string, XmlElement>()
  const flows: TaskFlowDefinition[] = []
  for (const [file, text] of Object.entries(files)) {
    try {
      const root = parse(text)
      if (root.localName === 'tavoc-mobile-config') flows.push(...readFlows(root))
      else pages.set(file, root)
    } catch (error) {
      const { message, locator } = error as Error & { locator?: { lineNumber: number } }
      mistakes.push(`${file}:${locator?.lineNumber}: ${message}`)
    }
  }
  for (const [file, root] of pages) {
    const found = checkPage(root, tags, findRulesOfPage(flows, `/${file}`))
    mistakes.push(...found.map(mistake => `${file}:${mistake}`))
  }
  return mistakes
}

function parse(text: string): XmlElement {
  return new DOMParser({ onError: () => {} }).parseFromString(text, 'text/xml').documentElement!
}

function readFlows(root: XmlElement): TaskFlowDefinition[] {
  const flows = [root, ...root.getElementsByTagName('task-flow-definition')]
  // It has the members of the browser's elements that are read.
  return flows.map(flow => parseTaskFlow(null, flow as unknown as Element))
}

/** The rules for the views that show a page. One that no flow shows goes by those for all views. */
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

  /** What is wrong with the name that an attribute holds. */
  const checkName = (attribute: string, name: string): string | undefined => {
    switch (attribute) {
      case 'zov:showPopupBehavior popupId':
      case 'zov:closePopupBehavior popupId':
        return has('zov:popup', name) ? undefined : `no popup has the id "${name}"`
      case 'zov:validationBehavior group':
        return has('zov:validationGroup', name) ? undefined : `no validation group has the id "${name}"`
    }
    const isOutcome = attribute.endsWith(' action') && name !== '__back'
    const isLost = isOutcome && !rules.some(rule => rule.getControlFlowCase(name))
    return isLost ? `no rule of a task flow follows the outcome "${name}" here` : undefined
  }

  return elements.flatMap(({ nodeName, lineNumber, attributes }) => {
    const known = tags.get(nodeName)
    if (!known) return [`${lineNumber}: there is no tag ${nodeName}`]
    return [...attributes].flatMap(({ name, value, lineNumber }) => {
      if (name.startsWith('xmlns')) return []
      if (!known.has(name)) return [`${lineNumber}: ${nodeName} has no attribute "${name}"`]
      const mistake = value.includes('#{') ? undefined : checkName(`${nodeName} ${name}`, value)
      return mistake ? [`${lineNumber}: ${mistake}`] : []
    })
  })
}

/** Checks each feature of the sample. */
function checkSample(): string[] {
  const tags = readTagList(readFileSync('TAGS.md', 'utf8'))
  const folders = readdirSync('sample').map(name => join('sample', name, 'public_html'))
  return folders.filter(existsSync).flatMap(folder => {
    const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    const documents = files.filter(file => file.endsWith('.xml'))
    const texts = documents.map(file => [file, readFileSync(join(folder, file), 'utf8')])
    return findMistakes(Object.fromEntries(texts), tags).map(mistake => join(folder, mistake))
  })
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const mistakes = checkSample()
  for (const mistake of mistakes) console.error(mistake)
  if (mistakes.length > 0) process.exitCode = 1
}
