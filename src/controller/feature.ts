/** The running feature. The boot page sets both from its address. */
export const feature = {
  /** The feature's folder in the application package; null when its files lie beside the boot page. */
  root: null as string | null,
  /** Whether this is a preview: the entry document by itself, without task flows and Java layer. */
  designTime: false,
}

/** The path of a resource that lies in the feature's "public_html" folder. */
export function addFeatureRootPrefix(path: string): string {
  if (feature.root === null) return path
  const separator = path === '' || path.startsWith('/') ? '' : '/'
  return `${feature.root}/public_html${separator}${path}`
}
