import { resultToBoolean } from './expressions.ts'
import { addFeatureRootPrefix } from './feature.ts'
import { LogUtil } from './log.ts'

/**
 * Reads the query keys of the boot page's address. Anyone can write an address, so it can never refer to files from
 * elsewhere. Query strings are passed with their leading "?".
 */

/** Whether the address requests a preview. */
export function getZovDtMode(query: string): boolean {
  return resultToBoolean(getDecodedValue(query, 'zov_dtmode'))
}

/** Returns the folder of the feature to run. */
export function getFeatureRoot(query: string): string | null {
  return getPackagePath(query, 'featureRoot', root => `${root}/`)
}

/** Returns the document with which the feature begins. The feature's folder must have been set. */
export function getEntryPointDocumentPath(query: string): string | null {
  return getPackagePath(query, 'file', addFeatureRootPrefix)
}

/** Returns the value of a key in the query string without decoding it, or null if it is missing or empty. */
export function getUrlParamValue(query: string | null | undefined, key: string): string | null {
  const parts = query?.match(/[?&][^&]*/g) ?? []
  const found = parts.find(part => part.slice(1).split('=', 1)[0] === key)
  return found?.slice(key.length + 2) || null
}

function getDecodedValue(query: string, key: string): string | null {
  const value = getUrlParamValue(query, key)
  // The native container encodes its query strings for this old function, not as UTF-8.
  return value === null ? null : unescape(value)
}

/** Returns a path from which pages are loaded. Only pages of the package may use its Java layer; others are refused. */
function getPackagePath(query: string, key: string, locate: (path: string) => string): string | null {
  const path = getOwnAddress(query, key)
  return path === null || isInPackage(locate(path)) ? path : refuse(key, path)
}

/**
 * Whether a path is inside the package, which is the boot page's folder. Only checked when the boot page is a local
 * file: it could then read every file of the device.
 */
function isInPackage(path: string): boolean {
  const { protocol, href } = location
  return protocol !== 'file:' || new URL(path, href).href.startsWith(new URL('.', href).href)
}

/** Returns the address in a query key if it has the same origin as the boot page. Any other address is refused. */
export function getOwnAddress(query: string, key: string): string | null {
  const address = getDecodedValue(query, key)
  // Checked with a path appended, as it will be used: after "/" alone, the next folder would be read as a host.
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
