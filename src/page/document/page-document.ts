import { Deferred, type Promised } from '#base'
import { addFeatureRootPrefix } from '#controller'
import { readAs } from '../loading/package-files.ts'
import { loadResources } from './tag-resources.ts'
import { ZovTag } from './zov-tag.ts'

const documents = new Map<string, Promised<[ZovTag], [Error]>>()

/**
 * The tags of a page of the feature, with the scripts that they need. A page is read once; one that could not be read
 * is tried again next time.
 */
export function loadPageDocument(page: string): Promised<[root: ZovTag], [reason: Error]> {
  const known = documents.get(page)
  if (known) return known
  const path = addFeatureRootPrefix(page)
  const result = new Deferred<[ZovTag], [Error]>()
  documents.set(page, result)
  readPageDocument(path)
    .done(root => result.resolve(root))
    .fail(cause => {
      documents.delete(page)
      result.reject(new Error(`Unable to load the XML file: ${path}`, { cause }))
    })
  return result
}

export function readPageDocument(
  path: string,
  options?: { wait: boolean },
): Promised<[root: ZovTag], [reason: unknown]> {
  const build = (text: string) => {
    const root = new ZovTag(null, parseXml(text))
    if (!root.isUITag()) throw new Error(`A page cannot begin with ${root.getPrefixedName()}.`)
    loadResources(root)
    return root
  }
  return readAs(path, build, options)
}

function parseXml(text: string): Element {
  const parsed = new DOMParser().parseFromString(text, 'text/xml')
  const mistake = parsed.querySelector('parsererror')
  if (mistake) throw new Error(mistake.textContent)
  return parsed.documentElement
}
