import { Deferred, join, type Promised, readAs } from '#base'
import { addFeatureRootPrefix } from '#controller'
import { loadResources, prepareResources } from './tag-resources.ts'
import { ZovTag } from './zov-tag.ts'

const documents = new Map<string, Promised<[ZovTag], [Error]>>()

/** Loads a page of the feature, with the scripts that its tags need, once. If that fails, the next call tries again. */
export function loadPageDocument(page: string): Promised<[root: ZovTag], [reason: Error]> {
  const path = addFeatureRootPrefix(page)
  const known = documents.get(path)
  if (known) return known
  const result = new Deferred<[ZovTag], [Error]>()
  documents.set(path, result)
  readPageDocument(path)
    .done(root => result.resolve(root))
    .fail(cause => {
      documents.delete(path)
      result.reject(new Error(`Unable to load the XML file: ${path}`, { cause }))
    })
  return result
}

/** Reads a page document. Resolves when its scripts have run. With `wait`, all that is done when the call returns. */
export function readPageDocument(
  path: string,
  options?: { wait: boolean },
): Promised<[root: ZovTag], [reason: unknown]> {
  const result = new Deferred<[ZovTag], [unknown]>()
  const prepare = (text: string) => {
    const root = parsePage(text)
    if (!options?.wait) return { root, scripts: prepareResources(root) }
    loadResources(root)
    return { root, scripts: join([]) }
  }
  readAs(path, prepare, options)
    .done(({ root, scripts }) => scripts.done(() => result.resolve(root)))
    .fail(reason => result.reject(reason))
  return result
}

function parsePage(text: string): ZovTag {
  const root = new ZovTag(null, parseXml(text))
  if (!root.isUITag()) throw new Error(`A page cannot begin with ${root.getPrefixedName()}.`)
  return root
}

function parseXml(text: string): Element {
  const parsed = new DOMParser().parseFromString(text, 'text/xml')
  const mistake = parsed.querySelector('parsererror')
  if (mistake) throw new Error(mistake.textContent)
  return parsed.documentElement
}
