/** The running feature. The boot page sets both properties from its address. */
export const feature = {
  /** The feature's folder in the application package, or null if its files are next to the boot page. */
  root: null as string | null,
  /** Whether this is a preview: the entry document by itself, without task flows and Java layer. */
  designTime: false,
}

/** Returns the path of a resource in the feature's "public_html" folder. */
export function addFeatureRootPrefix(path: string): string {
  if (feature.root === null) return path
  const separator = path === '' || path.startsWith('/') ? '' : '/'
  return `${feature.root}/public_html${separator}${path}`
}
