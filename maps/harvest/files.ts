import { readFileSync, writeFileSync } from 'node:fs'

const here = (path: string) => new URL(path, import.meta.url)

export function readJson<Content>(path: string): Content {
  return JSON.parse(readFileSync(here(path), 'utf8'))
}

/** Writes each entry of the inner tables on a line of its own, so that diffs show what has changed. */
export function writeJson(path: string, content: Record<string, object>): void {
  const table = (entries: object, indent: string, write: (value: object) => string): string => {
    const lines = Object.entries(entries).map(
      ([key, value]) => `${indent} ${JSON.stringify(key)}: ${write(value)}`,
    )
    return lines.length ? `{\n${lines.join(',\n')}\n${indent}}` : '{}'
  }
  const text = table(content, '', layer =>
    table(layer, ' ', part =>
      typeof part === 'object' && !Array.isArray(part)
        ? table(part, '  ', JSON.stringify)
        : JSON.stringify(part),
    ),
  )
  writeFileSync(here(path), `${text}\n`)
}
