import { expect } from 'vitest'
import { SCRIPTS } from '../build/scripts.ts'
import { test } from './harness.ts'

const INTRODUCTION = `# Globals

The objects and classes that the package publishes for native containers, page scripts and style scripts, with their
members. Those may use a name even if nothing in this repository does, so it is not dead code. Some names only serve the
package's own scripts, which share them as globals, too. Inherited members are listed with the class that declares them.
Members of classes that begin with an underscore are not listed.

A test compares this list with the built package. To update it after an intended change:

    npm run build && npx vitest run test/globals.test.ts -u
`

const isToolkit = (file: string) => file.startsWith('js/toolkit/')

test('the package publishes what GLOBALS.md lists', async ({ tablet }) => {
  await tablet.route('**/empty.html', route => route.fulfill({ contentType: 'text/html', body: '' }))
  // Texts and task flows that the scripts request never arrive. Texts would be stored in a published object.
  await tablet.route(/\/resource\/|\.xml$/, () => {})
  await tablet.goto('empty.html')
  await tablet.addScriptTag({ url: 'js/jquery.js' })

  const listNext = async (files: string[]) => {
    const before = await tablet.evaluate(() => Object.getOwnPropertyNames(window))
    for (const url of files) await tablet.addScriptTag({ url })
    return (await tablet.evaluate(listGlobals, before)).map(wrap).join('\n')
  }
  const files = SCRIPTS.map(({ file }) => file)
  const runtime = await listNext(files.filter(file => !isToolkit(file)))
  const toolkit = await listNext(files.filter(isToolkit))
  await expect(
    `${INTRODUCTION}\n## Page runtime\n\n${runtime}\n\n## Drawing toolkit\n\n${toolkit}\n`,
  ).toMatchFileSnapshot('../GLOBALS.md')
})

/** Runs in the page. Returns an entry for each object and class published since the page had only the names before. */
function listGlobals(before: string[]): string[] {
  const entries: { path: string; value: any; members: string[] }[] = []
  // The modules are published for the other scripts of the package only.
  const listed = new Set<unknown>([(window as any).tavo.modules])

  const namesOf = (value: object = {}) =>
    Object.getOwnPropertyNames(value)
      .filter(name => !(name in {}) && !/^(_.*|length|name|prototype|superclass)$/.test(name))
      .sort()
  const membersOf = (value: any) => {
    if (typeof value !== 'function') {
      return [...Object.keys(value), ...namesOf(Object.getPrototypeOf(value))].sort()
    }
    const statics = namesOf(value)
    return [...namesOf(value.prototype), ...(statics.length ? ['*static*', ...statics] : [])]
  }
  const list = (path: string, owner: object, name: string) => {
    const value = Object.getOwnPropertyDescriptor(owner, name)?.value
    const isNew = value === Object(value) && !Array.isArray(value) && !listed.has(value)
    const members = isNew ? membersOf(value) : []
    if (members.length || owner === window) entries.push({ path, value, members })
    if (!isNew) return
    listed.add(value)
    // Namespaces are lower case. Other objects contain only functions and values.
    const isNamespace = typeof value === 'object' && /^[a-z]/.test(name)
    if (isNamespace) for (const member of members) list(`${path}.${member}`, value, member)
  }
  for (const name of namesOf(window)) if (!before.includes(name)) list(name, window, name)

  return entries
    .filter(({ value }) => !listed.has(value?.constructor)) // the class of the object has an entry
    .sort((one, other) => (one.path < other.path ? -1 : 1))
    .map(({ path, members }) => `- \`${path}\`${members.length ? ': ' : ''}${members.join(' ')}`)
}

/** Breaks an entry into lines of at most 120 characters. */
function wrap(entry: string): string {
  return entry.replace(/(.{1,118})( |$)/g, '$1\n  ').trimEnd()
}
