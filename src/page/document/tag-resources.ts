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
const served = new Set<string>()

/**
 * Loads what the tag resource registry lists for a tag and all tags in it. The scripts have run when it returns, so
 * that the type handlers are there; style sheets may still be loading.
 */
export function loadResources(tag: ZovTag): void {
  const namespace = tag.getNamespace() ?? ''
  for (const name of ['*', tag.getName()]) {
    const key = `${namespace} ${name}`
    if (!served.has(key)) includeAll(findResources(namespace, name))
    served.add(key)
  }
  for (const child of tag.getChildren()) loadResources(child)
}

function includeAll({ js = [], css = [] }: TagResources): void {
  for (const path of [js].flat()) includeJs(path)
  for (const path of [css].flat()) includeCss(path)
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
