import { findTranslation } from '#el'
import { includeJs, modes } from '#page'

/** Returns the script with the texts of a bundle in the page's language. English texts need no script. */
export function findTexts(basePath: string): string[] {
  const language = findTranslation()
  return language ? [`${basePath}_${language}.js`] : []
}

export function findToolkitTexts(): string[] {
  return modes.dtmode ? [] : findTexts('js/toolkit/resource/KroChartBundle')
}

/** Loads the texts of a bundle for a page script, which can use them as soon as this returns. */
export function loadKroResources(basePath: string): void {
  findTexts(basePath).forEach(includeJs)
}
