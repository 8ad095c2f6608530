import { findTranslation } from '#el'
import { includeJs, modes } from '#page'

/** Loads the texts of a bundle in the language of the page, once. The English ones are there without it. */
export function loadKroResources(basePath: string): void {
  const language = findTranslation()
  if (language) includeJs(`${basePath}_${language}.js`)
}

export function loadChartResourceBundles(): void {
  if (!modes.dtmode) loadKroResources('js/toolkit/resource/KroChartBundle')
}
