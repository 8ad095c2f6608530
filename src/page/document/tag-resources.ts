import { join, type Promised } from '#base'
import { includeCss } from '../loading/include-css.ts'
import { includeJs } from '../loading/include-js.ts'
import { readJson } from '../loading/package-files.ts'
import { log } from '../platform/debug-log.ts'
import type { ZovTag } from './zov-tag.ts'

/** The scripts and style sheets that serve a tag; paths from the boot page's folder. */
interface TagResources {
  js?: string | string[]
  css?: string | string[]
}

/** By namespace, then by local tag name; "*" stands for every tag of the namespace. */
type Registry = Record<string, Record<string, TagResources>>

let registry: Registry | undefined
/** What has been asked for, by namespace and local name. */
const served = new Map<string, Promised>()

/**
 * Loads what the tag resource registry lists for a tag and all tags in it. The scripts have run when it returns, so
 * that the type handlers are there. Resolves when the style sheets have come too; rejects when something has not.
 */
export function loadResources(root: ZovTag): Promised {
  const included = new Set<Promised>()
  const load = (tag: ZovTag) => {
    const namespace = tag.getNamespace() ?? ''
    for (const name of ['*', tag.getName()]) {
      const key = `${namespace} ${name}`
      const resources = served.get(key) ?? includeAll(findResources(namespace, name))
      served.set(key, resources)
      included.add(resources)
    }
    for (const child of tag.getChildren()) load(child)
  }
  load(root)
  return join([...included])
}

function includeAll({ js = [], css = [] }: TagResources): Promised {
  return join([...[js].flat().map(includeJs), ...[css].flat().map(includeCss)])
}

function findResources(namespace: string, name: string): TagResources {
  registry ??= readRegistry()
  const tags = Object.hasOwn(registry, namespace) ? registry[namespace]! : {}
  return Object.hasOwn(tags, name) ? tags[name]! : {}
}

function readRegistry(): Registry {
  let read: Registry = {}
  readJson('js/zov-resources.json', { wait: true })
    .done(value => {
      read = value
      log.debug('Successfully loaded the resources JSON file.')
    })
    .fail(() => log.error('Unable to load the resources JSON file.'))
  return read
}
