import { findTranslation } from '#el'
import { includeJs, modes } from '#page'

/** The script with the texts of a bundle in the language of the page. The English ones are there without it. */
export function findTexts(basePath: string): string[] {
  const language = findTranslation()
  return language ? [`${basePath}_${language}.js`] : []
}

export function findToolkitTexts(): string[] {
  return modes.dtmode ? [] : findTexts('js/toolkit/resource/KroChartBundle')
}

/** Loads the texts of a bundle for a script of a page, which goes on with them. */
export function loadKroResources(basePath: string): void {
  findTexts(basePath).forEach(includeJs)
}
