import { addErrorHandler, findTranslation, loadMessageBundle, loadTAVOMessageBundles } from '#el'
import { errorHandlerImpl } from './error-handler.ts'

/** Registers the error handler that informs the user, and loads the texts of their language in the background. */
export function loadKalderResources(basePath: string): void {
  addErrorHandler(errorHandlerImpl)
  const translation = findTranslation()
  const locales = translation ? ['en', translation] : ['en']
  loadTAVOMessageBundles(basePath, locales)
  for (const name of ['ZOVErrorBundle', 'ZOVInfoBundle', 'MessageBundle']) {
    loadMessageBundle(name, basePath, [...locales])
  }
}
