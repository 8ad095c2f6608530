/// <reference types="vite/client" />
import { afterAll, expect } from 'vitest'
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
 * Shows a page with this content, on an application of the test's own. Its tags need handlers beforehand. The attributes
 * are those of the page itself.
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

// Application developers read in TAGS.md what there is: it has to have all that handlers ask for.

const known = readTagList(tagList)
const unknown = new Set<string>()

/** What the runtime asks of every tag, whether it means something there or not. */
const ASKED_OF_ALL = ['action', 'disabled', 'readOnly', 'secret', 'type', 'var', 'visible']

function note(tag: ZovTag, attribute: string): void {
  // Handlers keep state of their own under such names.
  if (attribute.startsWith('_') || ASKED_OF_ALL.includes(attribute)) return
  const name = tag.getPrefixedName()
  if (isServed(tag) && !known.get(name)?.has(attribute)) unknown.add(`${name} ${attribute}`)
}

/** Tests make up tags of their own, which no script serves. */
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
