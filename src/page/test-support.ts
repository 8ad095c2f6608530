/// <reference types="vite/client" />
import { afterAll, expect, onTestFinished } from 'vitest'
import { type Application, type Container, startContainer } from '#container'
import { readTagList } from '../../build/tag-list.ts'
import tagList from '../../TAGS.md?raw'
import resources from '../components/zov-resources.json' with { type: 'json' }
import { selectView, ViewHistoryItem } from '../controller/view-history.ts'
import '../el/publish.ts'
import { displayZovPage } from './display/index.ts'
import { CORE_NAMESPACE, ZovTag } from './document/index.ts'
import { registerRenderers, ZovNode } from './node/index.ts'
import { createBlock } from './utilities/index.ts'

registerRenderers('zov', { page: node => createBlock('', ...node.renderSubNodes()) })

/**
 * Shows a page with this content on top of the test's own application. The handlers of its tags must be registered
 * first. `attributes` are those of the page tag.
 */
export async function showPage(
  content: string,
  application: Application = {},
  attributes = '',
): Promise<Container> {
  // The message of an earlier page would cover this one.
  document.querySelector<HTMLElement>('.zov-messages-btn')?.click()
  document.body.innerHTML = '<div id="bodyPage"></div>'
  const container = startContainer(application)
  const page = `<zov:page xmlns:zov="${CORE_NAMESPACE}" id="page" ${attributes}>${content}</zov:page>`
  const path = `data:text/xml,${encodeURIComponent(page)}`
  selectView(new ViewHistoryItem('page', path, 'slide'), true)
  await displayZovPage(path)
  return container
}

/** Moves elements as web views did before they had `moveBefore`. */
export function useOlderWebView(): void {
  const { moveBefore } = Element.prototype as { moveBefore?: unknown }
  Reflect.deleteProperty(Element.prototype, 'moveBefore')
  onTestFinished(() => void Object.assign(Element.prototype, { moveBefore }))
}

// TAGS.md is what application developers read, so it has to list every attribute that handlers read.

const known = readTagList(tagList)
const names = new Set([...known.values()].flatMap(attributes => [...attributes.keys()]))
const unknown = new Set<string>()

function note(tag: ZovTag, attribute: string): void {
  // Handlers store their own state under such names.
  if (attribute.startsWith('_')) return
  // Code that several tags share asks each of them for the attributes of the others.
  if (names.has(attribute) && getAttribute.call(tag, attribute) === undefined) return
  const name = tag.getPrefixedName()
  if (isServed(tag) && !known.get(name)?.has(attribute)) unknown.add(`${name} ${attribute}`)
}

/** Whether a script of the package serves the tag. Tests also use tags of their own. */
function isServed(tag: ZovTag): boolean {
  const served = new Map(Object.entries(resources)).get(tag.getNamespace() ?? '') ?? {}
  return '*' in served || tag.getName() in served || known.has(tag.getPrefixedName())
}

const { getAttribute } = ZovTag.prototype
ZovTag.prototype.getAttribute = function (name) {
  note(this, name)
  return getAttribute.call(this, name)
}

const { getAttribute: getValue } = ZovNode.prototype
ZovNode.prototype.getAttribute = function (name) {
  note(this.getTag(), name)
  return getValue.call(this, name)
}

afterAll(() => expect([...unknown], 'attributes that TAGS.md lacks').toEqual([]))
