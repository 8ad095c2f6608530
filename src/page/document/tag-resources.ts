import { join, type Promised, readAhead, readJson } from '#base'
import { includeCss } from '../loading/include-css.ts'
import { includeJs, includeTogether } from '../loading/include-js.ts'
import { log } from '../platform/debug-log.ts'
import type { ZovTag } from './zov-tag.ts'

/** The scripts and style sheets that a tag needs. Paths are relative to the boot page's folder. */
interface TagResources {
  js?: string | string[]
  css?: string | string[]
}

/** Resources by namespace and local tag name. "*" stands for every tag of the namespace. */
type Registry = Record<string, Record<string, TagResources>>

const REGISTRY = 'js/zov-resources.json'
let registry: Registry | undefined

/** Reads the registry before the first page needs it. */
export function readRegistryAhead(): Promised {
  return readAhead(REGISTRY)
}

/**
 * Loads the resources that the registry lists for a tag and its descendants. The scripts have run when the call
 * returns, so the type handlers are registered. Resolves when the style sheets are loaded, too.
 */
export function loadResources(root: ZovTag): Promised {
  const { js, css } = listResources(root)
  return join([...js.map(includeJs), ...css.map(includeCss)])
}

/**
 * Like {@link loadResources}, but loads scripts in parallel. Resolves when these have run, whatever the style sheets
 * do.
 */
export function prepareResources(root: ZovTag): Promised {
  const { js, css } = listResources(root)
  css.forEach(includeCss)
  return includeTogether(js)
}

/** Returns the paths without duplicates, in the order in which the tags need them. */
function listResources(root: ZovTag): { js: string[]; css: string[] } {
  const js = new Set<string>()
  const css = new Set<string>()
  const read = new Set<string>()
  const collect = (tag: ZovTag) => {
    const namespace = tag.getNamespace() ?? ''
    for (const name of ['*', tag.getName()]) {
      const key = `${namespace} ${name}`
      if (read.has(key)) continue
      read.add(key)
      const resources = findResources(namespace, name)
      for (const path of [resources.js ?? []].flat()) js.add(path)
      for (const path of [resources.css ?? []].flat()) css.add(path)
    }
    tag.getChildren().forEach(collect)
  }
  collect(root)
  return { js: [...js], css: [...css] }
}

function findResources(namespace: string, name: string): TagResources {
  registry ??= readRegistry()
  const tags = Object.hasOwn(registry, namespace) ? registry[namespace]! : {}
  return Object.hasOwn(tags, name) ? tags[name]! : {}
}

function readRegistry(): Registry {
  let read: Registry = {}
  readJson(REGISTRY, { wait: true })
    .done(value => {
      read = value
      log.debug('Successfully loaded the resources JSON file.')
    })
    .fail(() => log.error('Unable to load the resources JSON file.'))
  return read
}
