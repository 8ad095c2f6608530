import { getInfoString } from '#el'

/** A text of the carousel in the user's language; none while the catalog is not there. */
export function getText(key: string, ...args: unknown[]): string {
  return getInfoString('ZOVInfoBundle', `zov_carousel_${key}`, ...args) ?? ''
}
