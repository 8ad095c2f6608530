import { copyFile, cp, mkdir, rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { build } from 'vite'
import { buildCatalogs } from './catalogs.ts'
import { type PackageScript, SCRIPTS, SHARED_GLOBALS } from './scripts.ts'

const OUT = 'dist'

await rm(OUT, { recursive: true, force: true })
await Promise.all(SCRIPTS.map(buildScript))
await copy('node_modules/jquery/dist/jquery.min.js', 'js/jquery.js')
await copy('src/pages/bootstrap.html', 'bootstrap.html')
await buildCatalogs('src/resource', join(OUT, 'js/resource'))
await cp('src/styles', join(OUT, 'css'), { recursive: true })

/** Bundles one classic script; what other scripts provide is read from their globals. */
async function buildScript(script: PackageScript): Promise<void> {
  const external = Object.keys(SHARED_GLOBALS).filter(alias => !script.provides?.includes(alias))
  await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      outDir: OUT,
      emptyOutDir: false,
      lib: { entry: script.entry, formats: ['iife'], name: 'globalThis', fileName: () => script.file },
      rollupOptions: {
        external,
        output: { extend: true, esModule: false, globals: SHARED_GLOBALS },
      },
    },
  })
}

async function copy(from: string, to: string): Promise<void> {
  const target = join(OUT, to)
  await mkdir(dirname(target), { recursive: true })
  await copyFile(from, target)
}
