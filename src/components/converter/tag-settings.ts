import { getLocalValue } from '#el'
import { getTextValue, isValueTrue, type ZovTag } from '#page'

/** Returns an attribute of a converter tag. The node loads its expressions before it requests the converter. */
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

/** Caches what `make` returns by its settings, since a list requests the same converter for every row. */
export function shared<Settings, Made>(make: (settings: Settings) => Made): (settings: Settings) => Made {
  const made = new Map<string, Made>()
  return settings => {
    const key = JSON.stringify(settings)
    if (!made.has(key)) made.set(key, make(settings))
    return made.get(key)!
  }
}
