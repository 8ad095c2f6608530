import { readdir, readFile } from 'node:fs/promises'
import { join, relative, resolve } from 'node:path'
import { expect, test } from 'vitest'

test('the package has the licences of what it contains', async () => {
  for (const name of ['jquery', 'internationalized-number']) {
    expect(await readFile(`dist/licences/${name}.txt`, 'utf8')).toMatch(/MIT|Apache/)
  }
})

test('no module is in two scripts of the package', async () => {
  const files = (await readdir('dist/js', { recursive: true })).filter(file => file.endsWith('.js.map'))
  const scripts = new Map<string, string[]>()
  for (const file of files) {
    const { sources } = JSON.parse(await readFile(join('dist/js', file), 'utf8')) as { sources: string[] }
    for (const source of sources) {
      const module = relative('.', resolve('dist/js', file, '..', source))
      scripts.set(module, [...(scripts.get(module) ?? []), file])
    }
  }
  expect(scripts.get('src/base/namespaces.ts')).toEqual(['tavo.js.map'])
  expect([...scripts].filter(([, within]) => within.length > 1)).toEqual([])
})

test('the style sheets name properties as the oldest supported browsers do', async () => {
  for (const sheet of ['zov.css', 'krom.css']) {
    // Chrome 117 would show a square instead of each icon, and Safari would select a text that the user holds.
    expect(await readFile(`dist/css/${sheet}`, 'utf8')).not.toMatch(/^\s*(mask|user-select)\b/m)
  }
})
