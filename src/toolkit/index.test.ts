/// <reference types="vite/client" />
import { expect, test, vi } from 'vitest'

const modules = import.meta.glob(['./**/*.ts', '!./**/*.test.ts', '!./**/*.bench.ts'])

test('no cycle of imports holds an extends: any module may load first', async () => {
  for (const [path, load] of Object.entries(modules)) {
    vi.resetModules()
    await expect(load(), path).resolves.toBeDefined()
  }
}, 120_000)
