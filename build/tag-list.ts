/** The attributes of each tag by its prefixed name, each with its possible values if these are listed. */
export type TagList = ReadonlyMap<string, ReadonlyMap<string, readonly string[]>>

/**
 * Reads `TAGS.md`. An entry begins with the names of its tags, followed by a colon and their attributes. An entry
 * without tags applies to its whole section, or to all sections if it precedes them. Several words in brackets after an
 * attribute are all of its values.
 */
export function readTagList(text: string): TagList {
  const [top, ...sections] = text.split(/^## /m).map(readEntries)
  const common = top!.flatMap(entry => entry.attributes)
  const list = new Map<string, Map<string, string[]>>()
  for (const entries of sections) {
    const shared = entries.flatMap(({ tags, attributes }) => (tags.length === 0 ? attributes : []))
    for (const { tags, attributes } of entries) {
      for (const tag of tags) list.set(tag, new Map([...(list.get(tag) ?? common), ...shared, ...attributes]))
    }
  }
  return list
}

function readEntries(section: string): { tags: string[]; attributes: [string, string[]][] }[] {
  const entries = section.split(/^- /m).slice(1)
  return entries.map(entry => {
    const [names = '', ...rest] = entry.split(/:\s/)
    return {
      tags: Array.from(names.matchAll(/`(\w+:\w+)`/g), ([, name]) => name!),
      attributes: Array.from(
        rest.join(': ').matchAll(/`([a-z]\w*)`(?:\s+\((\w+(?:,\s+\w+)+)[);:])?/g),
        ([, name, values]) => [name!, values?.split(/,\s+/) ?? []],
      ),
    }
  })
}
