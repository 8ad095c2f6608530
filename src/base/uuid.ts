const ALPHABET = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz'

/** Returns a random text, used as a key for things that live as long as the page. */
export function uuid(length?: number): string {
  return Array.from({ length: length || 10 }, () => ALPHABET[Math.floor(Math.random() * 62)]).join('')
}
