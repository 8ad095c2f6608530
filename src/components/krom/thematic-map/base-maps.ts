import { level } from '#el'
import { buildRelativePath, includeJs, logMessage, readText } from '#page'
import { loadKroResources } from '../drawing/toolkit-texts.ts'

/** Loads a layer of a built-in base map, with the names of its places in the language of the page. */
export function loadMapLayerAndResource(baseMap: string, layer: string): void {
  // A name may come from the model, and must lead to no other script.
  if (![baseMap, layer].every(name => /^[a-z\d]+$/i.test(name))) return
  const name = capitalize(baseMap) + capitalize(layer)
  includeJs(`js/thematicMap/basemaps/KroBaseMap${name}.js`).done(() =>
    loadKroResources(`js/thematicMap/resource/${name}Bundle`),
  )
}

function capitalize(name: string): string {
  return name.charAt(0).toUpperCase() + name.slice(1)
}

const customBaseMaps = new Map<string, string | null>()

/** The root element of a page's own base map; null when there is no such file, or no XML in it. It is read once. */
export function loadCustomBaseMap(path: string): string | null {
  const known = customBaseMaps.get(path)
  if (known !== undefined) return known
  let baseMap: string | null = null
  readText(path, { wait: true }).done(text => (baseMap = prepareBaseMap(text)))
  if (baseMap === null) logMessage(level.SEVERE, 'thematicMap', 'MSG_FAILED_TO_LOAD', path)
  customBaseMaps.set(path, baseMap)
  return baseMap
}

/** Its pictures are named like those of the page. */
function prepareBaseMap(text: string): string | null {
  const document = new DOMParser().parseFromString(text, 'text/xml')
  if (document.querySelector('parsererror')) return null
  for (const image of document.querySelectorAll('layer image[source]')) {
    image.setAttribute('source', buildRelativePath(image.getAttribute('source')!))
  }
  return new XMLSerializer().serializeToString(document.documentElement)
}
