import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'

/** A layer of a base map. Its tables have the ids of places as keys, and coordinates in the units of the map. */
export interface Layer {
  /** Its level in the hierarchy of layers, from 0 at the top. Cities are not part of the hierarchy and have 4. */
  index: number
  labels: Record<string, [short: string | null, long: string]>
  /** The areas as SVG path data, in the order in which they are drawn. */
  outlines?: Record<string, string>
  points?: Record<string, [x: number, y: number]>
  /** For each area of the layer above, the ids of its areas in this layer, joined by commas. */
  children?: Record<string, string>
  /** For each area, the box of its label, then boxes beside the area, each with the line that leads there. */
  boxes?: Record<string, [Box, ...[Box, line: number[]][]]>
}

type Box = [x: number, y: number, width: number, height: number]

/** The layers of a base map by name. A layer can reuse that of another map and replace only its children. */
export type BaseMap = Record<string, Layer | { like: string; children?: Record<string, string> }>

export async function readBaseMaps(folder: string): Promise<Map<string, Record<string, Layer>>> {
  const files = (await readdir(folder)).filter(file => file.endsWith('.json')).sort()
  const maps = new Map<string, BaseMap>()
  for (const file of files) {
    maps.set(basename(file, '.json'), JSON.parse(await readFile(join(folder, file), 'utf8')))
  }
  const complete = (name: string, layer: BaseMap[string]): Layer =>
    'like' in layer ? { ...(maps.get(layer.like)![name] as Layer), ...layer } : layer
  return new Map(
    [...maps].map(([map, layers]) => [
      map,
      Object.fromEntries(Object.entries(layers).map(([name, layer]) => [name, complete(name, layer)])),
    ]),
  )
}

/** Writes a script for each layer. Maps load it when they first show the layer, and it registers the layer. */
export async function buildBaseMaps(maps: Map<string, Record<string, Layer>>, to: string): Promise<void> {
  await mkdir(to, { recursive: true })
  const scripts = [...maps].flatMap(([map, layers]) =>
    Object.entries(layers).map(([name, layer]) =>
      writeFile(join(to, `KroBaseMap${layerFileName(map, name)}.js`), layerScript(map, name, layer)),
    ),
  )
  await Promise.all(scripts)
}

/** Returns "UsaStates" for "usa" and "states". */
export function layerFileName(map: string, layer: string): string {
  return [map, layer].map(name => name.charAt(0).toUpperCase() + name.slice(1)).join('')
}

function layerScript(map: string, name: string, layer: Layer): string {
  const { labels, outlines, points, children, boxes } = layer
  const tables = { l: labels, r: outlines ?? points, p: children, i: boxes }
  const definitions = Object.entries(tables).map(([variable, table]) =>
    table ? `var ${variable}=${JSON.stringify(table)};\n` : '',
  )
  const slots = Object.entries(tables).map(([variable, table]) => (table ? variable : 'null'))
  const args = [JSON.stringify(map), JSON.stringify(name), ...slots, layer.index]
  return `${definitions.join('')}KroBaseMapManager.registerBaseMapLayer(${args.join()});\n`
}
