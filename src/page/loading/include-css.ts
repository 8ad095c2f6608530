import type { Promised } from '#base'

/** Adds a style sheet to the page, once. */
export function includeCss(_path: string): Promised<[link: HTMLLinkElement], []> {
  throw new Error('not built yet')
}
