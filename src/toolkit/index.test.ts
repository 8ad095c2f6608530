/// <reference types="vite/client" />
import { expect, test, vi } from 'vitest'

const modules = import.meta.glob(['./**/*.ts', '!./**/*.test.ts', '!./**/*.bench.ts'])
const sources = import.meta.glob<string>(['./**/*.ts', '!./**/{*.test,*.bench,test-*}.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

test('import cycles never break an `extends`, whichever module loads first', async () => {
  for (const [path, load] of Object.entries(modules)) {
    vi.resetModules()
    await expect(load(), path).resolves.toBeDefined()
  }
}, 120_000)

/** The lowest layer comes first. The back ends and the components build on all of these. */
const FOLDERS = [
  'core',
  'draw',
  'animation',
  'browser',
  'display',
  'events',
  'back-end',
  'popups',
  'interaction',
  'widgets',
]

test('each folder imports only from those before it', () => {
  const upward = Object.entries(sources).flatMap(([path, source]) => {
    const floor = FOLDERS.indexOf(path.split('/')[1]!)
    // Types may be imported from anywhere.
    const imported = source.matchAll(/^import (?!type )[^;']*?'(?:\.\.\/)+([^/']+)\/([^']+)'/gm)
    return Array.from(imported)
      .filter(([, folder]) => floor >= 0 && FOLDERS.indexOf(folder!) > floor)
      .map(([, folder, file]) => `${path} imports ${folder}/${file}`)
  })
  // selection.ts has to know whether it draws in SVG, where effects are in a different order.
  expect(upward).toEqual(['./display/selection.ts imports back-end/svg-context.ts'])
})
