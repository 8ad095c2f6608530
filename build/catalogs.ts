import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'

/**
 * Writes every message catalog of a folder as the script that the loader adds to the page. `NAME.json` holds the
 * English texts of a bundle, `NAME_fr.json` and `NAME_pt_BR.json` its translations.
 */
export async function buildCatalogs(from: string, to: string): Promise<void> {
  await mkdir(to, { recursive: true })
  const files = (await readdir(from)).filter(file => file.endsWith('.json'))
  await Promise.all(
    files.map(async file => {
      const name = basename(file, '.json')
      const texts: Record<string, string> = JSON.parse(await readFile(join(from, file), 'utf8'))
      await writeFile(join(to, `${name}.js`), catalogScript(name, texts))
    }),
  )
}

/** ASCII alone, so that the script reads the same whatever character set the page is served in. */
function catalogScript(name: string, texts: Record<string, string>): string {
  const table = JSON.stringify(texts).replace(
    /[\u007f-\uffff]/g,
    unit => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )
  return `tavo.qv.resource.${name}=${table}\n`
}
