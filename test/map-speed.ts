/**
 * Measures a map of the world on a slow phone, next to another map library: the first display and new data, with each
 * country in one of five colours, and single steps of a drag and of a pinch, with names and 300 markers.
 */
import { measureSideBySide } from './side-by-side.ts'

const SCRIPTS = [
  'jsvectormap/dist/jsvectormap.min.js',
  '../dist/js/toolkit/KroThematicMap.js',
  '../dist/js/thematicMap/basemaps/KroBaseMapWorldCountries.js',
]

await measureSideBySide('The countries of the world', SCRIPTS, 12, () => {
  const { KroSvgUtils, KroSvgContext, KroZovThematicMap, KroBaseMapManager, jsVectorMap } = globalThis as any
  const colors = ['#deebf7', '#9ecae1', '#6baed6', '#3182bd', '#08519c']
  const colorAt = (version: number, country: number) => (country * 37 + version * 13) % colors.length

  // Both draw the same countries.
  const outlines: Record<string, string> = KroBaseMapManager.getAreaPaths('world', 'countries')
  const countries = Object.keys(outlines)
  const paths = Object.fromEntries(countries.map(id => [id, { path: outlines[id], name: id }]))
  jsVectorMap.addMap('world', { width: 8000, height: 4000, paths, insets: [] })

  const newPlain = (host: HTMLElement, options: object) => {
    host.id = 'map'
    host.style.cssText = 'width: 800px; height: 400px'
    return new jsVectorMap({ selector: '#map', map: 'world', ...options })
  }
  const valuesOf = (version: number) =>
    Object.fromEntries(countries.map((id, i) => [id, `s${colorAt(version, i)}`]))
  const scale = Object.fromEntries(colors.map((color, i) => [`s${i}`, color]))

  const salesOf = (version: number) => ({
    id: 'sales',
    associatedLayer: 'countries',
    data: countries.map((location, i) => ({
      type: 'area',
      location,
      _rowKey: location,
      clientId: location,
      color: colors[colorAt(version, i)],
      shortDesc: `${version}%`,
    })),
  })
  const offices = {
    id: 'offices',
    data: Array.from({ length: 300 }, (_, i) => ({
      type: 'marker',
      x: ((i * 37) % 300) - 150,
      y: ((i * 17) % 120) - 50,
      _rowKey: i,
      clientId: `m${i}`,
    })),
  }
  const newMap = (host: HTMLElement, dataLayers: object[]) => {
    const svg = KroSvgUtils.createSvgDocument()
    host.append(svg)
    const context = new KroSvgContext(svg)
    const options = { basemap: 'world', layers: [{ layer: 'countries', type: 'area' }] }
    const map = KroZovThematicMap.newInstance(context, null, null, options)
    context.getStage().addChild(map)
    map.render({ dataLayers }, 800, 400)
    return map
  }
  const versions = [1, 2, 3]

  return {
    jsvectormap: host => {
      const regions = [{ attribute: 'fill', scale, values: valuesOf(0) }]
      const map = newPlain(host, { series: { regions } })
      return { 'new data': versions.map(version => () => map.series.regions[0].setValues(valuesOf(version))) }
    },
    map: host => {
      const map = newMap(host, [salesOf(0)])
      return { 'new data': versions.map(version => () => map.render({ dataLayers: [salesOf(version)] })) }
    },
    'map with 300 markers': host => {
      const canvas = newMap(host, [salesOf(0), offices])._tmap.getPanZoomCanvas()
      canvas.handleTouchZoomMove(10)
      return {
        'step of a drag': versions.map(() => () => canvas.handleTouchPanMove(5, 3)),
        'step of a pinch': versions.map(() => () => canvas.handleTouchZoomMove(0.5)),
      }
    },
  }
})
