import { readText } from '#base'
import { level } from '#el'
import { buildRelativePath, includeJs, logMessage } from '#page'
import { findTexts } from '../drawing/toolkit-texts.ts'

/**
 * Returns the scripts of a layer of a built-in base map: its outlines, and the names of its places in the page's
 * language.
 */
export function findLayerScripts(baseMap: string, layer: string): string[] {
  // The names may come from the model, and must not lead to any other script.
  if (![baseMap, layer].every(name => /^[a-z\d]+$/i.test(name))) return []
  const name = capitalize(baseMap) + capitalize(layer)
  const outlines = `js/thematicMap/basemaps/KroBaseMap${name}.js`
  return [outlines, ...findTexts(`js/thematicMap/resource/${name}Bundle`)]
}

/** Loads a layer for a page script, which can use it as soon as this returns. */
export function loadMapLayerAndResource(baseMap: string, layer: string): void {
  findLayerScripts(baseMap, layer).forEach(includeJs)
}

function capitalize(name: string): string {
  return name.charAt(0).toUpperCase() + name.slice(1)
}

const customBaseMaps = new Map<string, string>()

/**
 * Returns the root element of a page's own base map as text. The file is read only once. Returns null if the file is
 * missing or is not XML; then the next drawing tries again.
 */
export function loadCustomBaseMap(path: string, id: string): string | null {
  if (!customBaseMaps.has(path)) {
    readText(path, { wait: true }).done(text => {
      const baseMap = prepareBaseMap(text, path, id)
      if (baseMap !== null) customBaseMaps.set(path, baseMap)
    })
  }
  const baseMap = customBaseMaps.get(path)
  if (baseMap === undefined) logMessage(level.SEVERE, 'thematicMap', 'MSG_FAILED_TO_LOAD', path)
  return baseMap ?? null
}

/** Image paths in a base map are resolved like those in a page. */
function prepareBaseMap(text: string, path: string, id: string): string | null {
  const { documentElement: root } = new DOMParser().parseFromString(text, 'text/xml')
  if (root.querySelector('parsererror')) return null
  if (root.id !== id) warn(`${path} has the id "${root.id}", the map asks for "${id}".`)
  for (const image of root.querySelectorAll('layer image[source]')) {
    const source = image.getAttribute('source')!
    const hasSize = ['width', 'height'].every(name => Number.parseFloat(image.getAttribute(name) ?? '') > 0)
    if (!hasSize) warn(`${path} has a picture without "width" and "height": ${source}`)
    image.setAttribute('source', buildRelativePath(source))
  }
  return new XMLSerializer().serializeToString(root)
}

const mistakes = new Set<string>()

/** Logs a mistake in the page that leaves a map empty. Each mistake is logged only once. */
export function warn(mistake: string): void {
  if (mistakes.has(mistake)) return
  mistakes.add(mistake)
  logMessage(level.WARNING, 'thematicMap', 'MSG_CREATE_FAILED', 'krom:thematicMap', mistake)
}
