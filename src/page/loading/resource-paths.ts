import { addFeatureRootPrefix, getOwnAddress, ViewHistory } from '#controller'
import { level, logInfoResource } from '#el'

/** Returns the folder of the page that a design-time preview shows, or null outside a preview. */
export function getDtFolderPath(): string | null {
  return getOwnAddress(location.search, 'zov_dtfolderpath')
}

/** Returns the folder of the current page with a trailing slash, or an empty text when there is no page. */
export function currentPageContainingFolder(): string {
  const folder = getDtFolderPath()
  if (folder) return folder
  try {
    const page = addFeatureRootPrefix(ViewHistory.peek()!.zovPage)
    return page.slice(0, page.lastIndexOf('/') + 1)
  } catch (error) {
    const method = 'currentPageContainingFolder'
    logInfoResource('ZOVInfoBundle', level.SEVERE, method, 'MSG_CURRENT_PAGE_FOLDER_FAILED', error)
    return ''
  }
}

export function hasProtocol(path: string): boolean {
  return /^:?\w+:/.test(path)
}

/**
 * Returns the path to load a resource from: relative to the current page, or to the feature's "public_html" folder if
 * it begins with a slash.
 */
export function buildRelativePath(resource: string): string {
  if (hasProtocol(resource)) return resource
  const path = resource.replace('\\', '/')
  if (!path.startsWith('/')) return currentPageContainingFolder() + path
  const previewRoot = getDtFolderPath()?.match(/^.*?public_html\//s)?.[0]
  return previewRoot ? previewRoot + path.slice(1) : addFeatureRootPrefix(path.slice(1))
}
