import { Deferred, type Promised } from '#base'
import { addFeatureRootPrefix } from '#controller'
import { readText } from '../loading/package-files.ts'
import { loadResources } from './tag-resources.ts'
import { ZovTag } from './zov-tag.ts'

const documents = new Map<string, Promised<[ZovTag], [Error]>>()

/**
 * The tags of a page document, with the scripts that they need. A document is read once; one that could not be read
 * is tried again next time.
 */
export function loadPageDocument(page: string): Promised<[root: ZovTag], [reason: Error]> {
  const known = documents.get(page)
  if (known) return known
  const result = new Deferred<[ZovTag], [Error]>()
  documents.set(page, result)
  const path = addFeatureRootPrefix(page)
  const fail = (cause: unknown) => {
    documents.delete(page)
    result.reject(new Error(`Unable to load the XML file: ${path}`, { cause }))
  }
  readText(path)
    .done(text => {
      try {
        const tag = new ZovTag(null, parseXml(text))
        loadResources(tag)
        result.resolve(tag)
      } catch (error) {
        fail(error)
      }
    })
    .fail(fail)
  return result
}

function parseXml(text: string): Element {
  const parsed = new DOMParser().parseFromString(text, 'text/xml')
  const mistake = parsed.querySelector('parsererror')
  if (mistake) throw new Error(mistake.textContent)
  return parsed.documentElement
}
