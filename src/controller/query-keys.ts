import { resultToBoolean } from './expressions.ts'
import { addFeatureRootPrefix } from './feature.ts'
import { LogUtil } from './log.ts'

/**
 * What the boot page's address says. Anyone can write an address, so it never leads to files from elsewhere.
 * A query string is given with its leading "?".
 */

/** Whether a preview is asked for. */
export function getZovDtMode(query: string): boolean {
  return resultToBoolean(getDecodedValue(query, 'zov_dtmode'))
}

/** The folder of the feature to run. */
export function getFeatureRoot(query: string): string | null {
  return getPackagePath(query, 'featureRoot', root => `${root}/`)
}

/** The document that the feature begins with, in the folder of the feature that has been set. */
export function getEntryPointDocumentPath(query: string): string | null {
  return getPackagePath(query, 'file', addFeatureRootPrefix)
}

/** The value of a key as it stands in the query string: not decoded, and null when it is empty. */
export function getUrlParamValue(query: string | null | undefined, key: string): string | null {
  const parts = query?.match(/[?&][^&]*/g) ?? []
  const found = parts.find(part => part.slice(1).split('=', 1)[0] === key)
  return found?.slice(key.length + 2) || null
}

function getDecodedValue(query: string, key: string): string | null {
  const value = getUrlParamValue(query, key)
  // The native container writes its query strings by the rules of this old function, not as UTF-8.
  return value === null ? null : unescape(value)
}

/** A path that runs the application's pages: only those of the package are to reach its Java layer. */
function getPackagePath(query: string, key: string, locate: (path: string) => string): string | null {
  const path = getOwnAddress(query, key)
  return path === null || isInPackage(locate(path)) ? path : refuse(key, path)
}

/** A boot page that is a file itself could read every file of the device. The package lies in its folder. */
function isInPackage(path: string): boolean {
  const { protocol, href } = location
  return protocol !== 'file:' || new URL(path, href).href.startsWith(new URL('.', href).href)
}

/** The address that a key names, if it lies at the boot page's own origin; any other is refused. */
export function getOwnAddress(query: string, key: string): string | null {
  const address = getDecodedValue(query, key)
  // Judged with a path behind it, as it will be used: "/" alone would turn the folder after it into a host.
  if (address === null || isOwnAddress(`${address}/public_html/`)) return address
  return refuse(key, address)
}

function refuse(key: string, address: string): null {
  LogUtil.severe(`refusing ${key}, which lies elsewhere: ${address}`)
  return null
}

function isOwnAddress(address: string): boolean {
  const own = new URL(location.href)
  try {
    const { protocol, host } = new URL(address, own)
    return protocol === own.protocol && host === own.host
  } catch {
    return false
  }
}
