import { execFileSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

/** The headless shell comes first: it starts three times as fast, and ten of them leave the machine usable. */
const NAMES = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
]

/** Returns the browser for the tests: `CHROMIUM_PATH`, or else the first Chromium or Chrome on `PATH`. */
export function findChromium(): string | undefined {
  if (process.env['CHROMIUM_PATH']) return process.env['CHROMIUM_PATH']
  const folders = (process.env['PATH'] ?? '').split(delimiter)
  return NAMES.flatMap(name => folders.map(folder => join(folder, name))).find(isExecutable)
}

function isExecutable(path: string): boolean {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

/** Makes sure that there is a browser. Installs one if this machine has `apt-get` and we are root. */
function ensureChromium(): void {
  if (findChromium()) return
  if (process.getuid?.() === 0 && isExecutable('/usr/bin/apt-get')) {
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
    execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit', env })
    execFileSync('apt-get', ['install', '-y', '-qq', 'chromium-headless-shell'], { stdio: 'inherit', env })
    if (findChromium()) return
  }
  console.error('The tests need Chromium or Chrome: install one, or name it in CHROMIUM_PATH.')
  process.exit(1)
}

if (process.argv[1] === fileURLToPath(import.meta.url)) ensureChromium()
