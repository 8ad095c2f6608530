import { readJson } from './files.ts'

/** The English names of all places by their ids. */
export const PLACES =
  readJson<Record<'countries' | 'cities' | 'states' | 'counties' | 'usaCities', Record<string, string>>>(
    '../facts/places.json',
  )

/** Returns a name without what sources write differently: accents, spaces, punctuation and capitals. */
export function plain(name: string): string {
  return name
    .normalize('NFD')
    .replace(/[^A-Za-z]/g, '')
    .toLowerCase()
}
