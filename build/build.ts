import { cp, mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { dirname, join, relative } from 'node:path'
import { build, type Rolldown } from 'vite'
import { buildBaseMaps, readBaseMaps } from './base-maps.ts'
import { buildCatalogs } from './catalogs.ts'
import { buildPlaceNames } from './place-names.ts'
import { type PackageScript, SAMPLE_SCRIPTS, SCRIPTS, SHARED_GLOBALS } from './scripts.ts'

/** The licences of third-party code that the scripts of the package contain. */
const LICENCES = {
  'jquery.txt': 'jquery/LICENSE.txt',
  'internationalized-number.txt': '@internationalized/number/LICENSE',
}

/** Builds the application package that a native container ships. */
async function buildPackage(out: string): Promise<void> {
  await Promise.all([
    Promise.all(SCRIPTS.map(script => buildScript(script, out))).then(rejectCopies),
    cp('node_modules/jquery/dist/jquery.min.js', join(out, 'js/jquery.js')),
    ...Object.entries(LICENCES).map(([name, file]) =>
      cp(`node_modules/${file}`, join(out, 'licences', name)),
    ),
    cp('src/pages/bootstrap.html', join(out, 'bootstrap.html')),
    cp('src/pages/login.html', join(out, 'login.html')),
    cp('src/components/zov-resources.json', join(out, 'js/zov-resources.json')),
    buildCatalogs('src/resource', join(out, 'js/resource')),
    // The toolkit has one table per bundle for all languages, since a page has only one language.
    buildCatalogs(
      'src/toolkit/resource',
      join(out, 'js/toolkit/resource'),
      (_, bundle) => `globalThis.${bundle}_RB`,
    ),
    ...['zov.css', 'krom.css'].map(sheet =>
      buildStyleSheet(join('src/styles', sheet), join(out, 'css', sheet)),
    ),
    cp('src/styles/images', join(out, 'css/images'), { recursive: true }),
    buildMaps(join(out, 'js/thematicMap')),
  ])
}

/** Builds the scripts that thematic maps load for their layers, and the notice that names the sources of the data. */
async function buildMaps(out: string): Promise<void> {
  const maps = await readBaseMaps('maps/data/maps')
  await Promise.all([
    buildBaseMaps(maps, join(out, 'basemaps')),
    buildPlaceNames(maps, 'maps/data/names', join(out, 'resource')),
    cp('maps/NOTICE', join(out, 'NOTICE')),
  ])
}

/** Builds the sample's features and the stand-in for the native container that runs them. */
async function buildSample(out: string): Promise<void> {
  await Promise.all([
    // Messages of the stand-in contain the class names of beans.
    ...SAMPLE_SCRIPTS.map(script => buildScript(script, out, { keepNames: true })),
    cp('sample', out, { recursive: true, filter: path => !path.endsWith('.ts') }),
  ])
}

/** Bundles one classic script. It reads what other scripts provide from their globals. Returns our modules in it. */
async function buildScript(
  script: PackageScript,
  out: string,
  { keepNames = false } = {},
): Promise<string[]> {
  const external = Object.keys(SHARED_GLOBALS).filter(alias => !script.provides?.includes(alias))
  const results = await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      outDir: out,
      emptyOutDir: false,
      sourcemap: true,
      lib: { entry: script.entry, formats: ['iife'], name: 'globalThis', fileName: () => script.file },
      rollupOptions: {
        external,
        output: {
          strict: true,
          keepNames,
          globals: SHARED_GLOBALS,
          // Some scripts export to the global object, where nothing else may be set.
          extend: true,
          esModule: false,
          generatedCode: { symbols: false },
        },
      },
    },
  })
  const { output } = (results as Rolldown.RolldownOutput[])[0]!
  const ours = output[0].moduleIds.filter(id => !id.startsWith('\0') && !id.includes('/node_modules/'))
  return ours.map(id => relative('.', id))
}

/** Two scripts with the same module would each have its state, such as a second, empty cache. */
function rejectCopies(scripts: string[][]): void {
  const modules = scripts.flat()
  const copy = modules.findLast((module, index) => modules.indexOf(module) < index)
  if (copy) throw new Error(`${copy} is in two scripts. Import it by the alias of its folder.`)
}

/** Inlines the imports of a style sheet, so that a page loads a single file. */
async function buildStyleSheet(from: string, to: string): Promise<void> {
  const sheet = await readFile(from, 'utf8')
  const parts = sheet.split('\n').map(line => {
    const file = /^@import "(.+)";$/.exec(line)?.[1]
    return file ? readFile(join(dirname(from), file), 'utf8') : line
  })
  await mkdir(dirname(to), { recursive: true })
  await writeFile(to, (await Promise.all(parts)).join('\n'))
}

await Promise.all(['dist', 'dist-sample'].map(folder => rm(folder, { recursive: true, force: true })))
await Promise.all([buildPackage('dist'), buildSample('dist-sample')])
