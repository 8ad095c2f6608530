import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { buildCatalogs } from './catalogs.ts'

async function build(catalogs: Record<string, object>): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'catalogs-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  for (const [name, texts] of Object.entries(catalogs)) {
    await writeFile(join(folder, `${name}.json`), JSON.stringify(texts))
  }
  await buildCatalogs(folder, join(folder, 'out'))
  return join(folder, 'out')
}

const SHOP = { OPEN: 'Open', MOVE: 'Move {0} to {1}' }

test.each([
  ['lacks a key', { MOVE: '{0} → {1}' }, 'Shop_fr lacks OPEN'],
  ['has one too many', { ...SHOP, SHUT: 'Fermer' }, 'Shop_fr has SHUT'],
  ['drops a placeholder', { ...SHOP, MOVE: 'Déplacer {0}' }, 'placeholders in MOVE: "{0}" for "{0} {1}"'],
  ['repeats a placeholder', { ...SHOP, MOVE: '{0} {1} {1}' }, 'placeholders in MOVE: "{0} {1} {1}"'],
])('a translation that %s fails the build', async (_, french, fault) => {
  await expect(build({ Shop: SHOP, Shop_fr: french })).rejects.toThrow(fault)
})

test('a translation may reorder placeholders, and is written in ASCII', async () => {
  const out = await build({ Shop: SHOP, Shop_pt_BR: { OPEN: 'Abrir já', MOVE: '{1} ← {0}' } })
  expect(await readFile(join(out, 'Shop_pt_BR.js'), 'utf8')).toBe(
    'tavo.qv.resource.Shop_pt_BR={"OPEN":"Abrir j\\u00e1","MOVE":"{1} \\u2190 {0}"}\n',
  )
})

test('a language without a translation has a script with the English texts', async () => {
  const out = await build({ Shop: SHOP, Shop_fr: { ...SHOP, OPEN: 'Ouvrir' } })
  const openIn = async (name: string) =>
    /"OPEN":"(.+?)"/.exec(await readFile(join(out, `${name}.js`), 'utf8'))
  expect((await openIn('Shop_fr'))?.[1]).toBe('Ouvrir')
  expect((await openIn('Shop_iw'))?.[1]).toBe('Open')
})
