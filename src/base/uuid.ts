const ALPHABET = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz'

/** A random text, used as the key of what lives as long as the page. */
export function uuid(length?: number): string {
  return Array.from({ length: length || 10 }, () => ALPHABET[Math.floor(Math.random() * 62)]).join('')
}
