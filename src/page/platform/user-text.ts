import { format, getInfoString } from '#el'
import english from '../../resource/ZOVInfoBundle.json'

/** Returns a text from the page runtime's catalog for the user, in English until the catalog is loaded. */
export function userText(key: keyof typeof english, ...args: unknown[]): string {
  return getInfoString('ZOVInfoBundle', key, ...args) ?? format(english[key], ...args)
}
