/// <reference types="vite/client" />
import { expect, test, vi } from 'vitest'

const modules = import.meta.glob(['./**/*.ts', '!./**/*.test.ts', '!./**/*.bench.ts'])
const sources = import.meta.glob<string>(['./**/*.ts', '!./**/{*.test,*.bench,test-*}.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

test('no cycle of imports holds an extends: any module may load first', async () => {
  for (const [path, load] of Object.entries(modules)) {
    vi.resetModules()
    await expect(load(), path).resolves.toBeDefined()
  }
}, 120_000)

/** From the ground up. The back ends and the components come after these. */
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

test('each folder builds on those before it', () => {
  const upward = Object.entries(sources).flatMap(([path, source]) => {
    const floor = FOLDERS.indexOf(path.split('/')[1]!)
    // Types may come from anywhere.
    const imported = source.matchAll(/^import (?!type )[^;']*?'(?:\.\.\/)+([^/']+)\/([^']+)'/gm)
    return Array.from(imported)
      .filter(([, folder]) => floor >= 0 && FOLDERS.indexOf(folder!) > floor)
      .map(([, folder, file]) => `${path} imports ${folder}/${file}`)
  })
  // Effects lie in another order in SVG.
  expect(upward).toEqual(['./display/selection.ts imports back-end/svg-context.ts'])
})
