import { getLocalValue } from '#el'
import { getTextValue, isValueTrue, type ZovTag } from '#page'

/** What a converter tag says of itself: the node has its expressions loaded before it asks for the converter. */
export function readText(tag: ZovTag, name: string): string | undefined {
  const text = tag.getAttribute(name)
  return getTextValue(tag.isAttributeElBound(name) ? getLocalValue(text!) : text) || undefined
}

export function readFlag(tag: ZovTag, name: string): boolean | undefined {
  const text = readText(tag, name)
  return text === undefined ? undefined : isValueTrue(text)
}

export function readNumber(tag: ZovTag, name: string): number | undefined {
  const number = Number.parseInt(readText(tag, name) ?? '', 10)
  return Number.isNaN(number) ? undefined : number
}

/** Has all who ask with the same settings share what was made for the first: a list asks for every row. */
export function shared<Settings, Made>(make: (settings: Settings) => Made): (settings: Settings) => Made {
  const made = new Map<string, Made>()
  return settings => {
    const key = JSON.stringify(settings)
    if (!made.has(key)) made.set(key, make(settings))
    return made.get(key)!
  }
}
