import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { TRANSLATIONS } from '../src/el/core/locales.ts'
import { asciiJson } from './ascii.ts'

type Texts = Record<string, string>

/**
 * Writes every message catalog of a folder as a script that the loader adds to the page. `NAME.json` holds the English
 * texts of a bundle, `NAME_fr.json` and `NAME_pt_BR.json` its translations. Throws if a translation does not match the
 * English texts. Each script sets the table that `tableOf` names.
 */
export async function buildCatalogs(
  from: string,
  to: string,
  tableOf = (name: string, _bundle: string) => `tavo.qv.resource.${name}`,
): Promise<void> {
  const catalogs = await readCatalogs(from)
  const faults = [...catalogs].flatMap(([name, texts]) => compare(name, texts, catalogs.get(bundleOf(name))))
  if (faults.length)
    throw new Error(`Translations that do not match the English texts:\n${faults.join('\n')}`)

  addUntranslated(catalogs)
  await mkdir(to, { recursive: true })
  await Promise.all(
    [...catalogs].map(([name, texts]) =>
      writeFile(join(to, `${name}.js`), `${tableOf(name, bundleOf(name))}=${asciiJson(texts)}\n`),
    ),
  )
}

async function readCatalogs(folder: string): Promise<Map<string, Texts>> {
  const files = (await readdir(folder)).filter(file => file.endsWith('.json'))
  const catalogs = files.map(async (file): Promise<[string, Texts]> => {
    return [basename(file, '.json'), JSON.parse(await readFile(join(folder, file), 'utf8'))]
  })
  return new Map(await Promise.all(catalogs))
}

function bundleOf(name: string): string {
  return name.replace(/_.*/, '')
}

function compare(name: string, texts: Texts, english: Texts = {}): string[] {
  const missing = Object.keys(english).filter(key => !Object.hasOwn(texts, key))
  return [
    ...missing.map(key => `${name} lacks ${key}`),
    ...Object.entries(texts).flatMap(([key, text]) => {
      if (!Object.hasOwn(english, key)) return `${name} has ${key}, which the English catalog lacks`
      const [found, wanted] = [placeholders(text), placeholders(english[key]!)]
      return found === wanted ? [] : `${name} has other placeholders in ${key}: "${found}" for "${wanted}"`
    }),
  ]
}

function placeholders(text: string): string {
  return (text.match(/\{\d+\}/g) ?? []).sort().join(' ')
}

/** Adds the English texts under each missing translation, so that pages do not request files that do not exist. */
function addUntranslated(catalogs: Map<string, Texts>): void {
  for (const [name, texts] of [...catalogs]) {
    if (name !== bundleOf(name)) continue
    for (const language of TRANSLATIONS) {
      const translation = `${name}_${language}`
      if (!catalogs.has(translation)) catalogs.set(translation, texts)
    }
  }
}
