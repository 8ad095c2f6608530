import type { Promised } from '#base'

/** Shows a page document of the feature. Resolves with its view container. */
export function displayZovPage(_path: string): Promised<[container: JQuery], [reason: unknown]> {
  throw new Error('not built yet')
}
