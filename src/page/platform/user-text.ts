import { format, getInfoString } from '#el'
import english from '../../resource/ZOVInfoBundle.json'

/** A text of the page runtime's catalog for the user, in English as long as the catalog has not arrived. */
export function userText(key: keyof typeof english, ...args: unknown[]): string {
  return getInfoString('ZOVInfoBundle', key, ...args) ?? format(english[key], ...args)
}
