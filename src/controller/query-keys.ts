/** Whether the query string asks for a preview. */
export function getZovDtMode(_query: string): boolean {
  throw new Error('not built yet')
}

/** The feature's folder that the query string names, if it lies at the boot page's own origin. */
export function getFeatureRoot(_query: string): string | null {
  throw new Error('not built yet')
}

/** The entry document that the query string names. */
export function getEntryPointDocumentPath(_query: string): string | null {
  throw new Error('not built yet')
}

/** The value of a key in a query string that begins with "?", as it stands there: not decoded. */
export function getUrlParamValue(_query: string, _key: string): string | null {
  throw new Error('not built yet')
}
