import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const folder = fileURLToPath(new URL('node_modules/.cache/geonames/', import.meta.url))

/**
 * Returns the names that GeoNames has for places in a language, by the number of a city or the code of a state
 * ("US.CA"). Debian packages these names as gettext catalogs, one for each language.
 */
export function readGeonames(language: string): Map<string, string> {
  const names = new Map<string, string>()
  const file = `${fetchCatalogs()}/${language}/LC_MESSAGES/geonames.mo`
  if (!existsSync(file)) return names

  const data = readFileSync(file)
  const [count, keys, texts] = [data.readUInt32LE(8), data.readUInt32LE(12), data.readUInt32LE(16)]
  const textAt = (table: number, i: number) => {
    const [length, start] = [data.readUInt32LE(table + 8 * i), data.readUInt32LE(table + 8 * i + 4)]
    return data.toString('utf8', start, start + length)
  }
  for (let i = 0; i < count; i++) names.set(textAt(keys, i), textAt(texts, i).normalize('NFC'))
  return names
}

function fetchCatalogs(): string {
  const catalogs = `${folder}usr/share/locale`
  if (!existsSync(catalogs)) {
    mkdirSync(folder, { recursive: true })
    execFileSync('apt-get', ['download', 'libgeonames-common'], { cwd: folder, stdio: 'ignore' })
    const archive = readdirSync(folder).find(file => file.endsWith('.deb'))!
    execFileSync('dpkg-deb', ['-x', archive, '.'], { cwd: folder })
  }
  return catalogs
}
