import { COLOR_NAMES } from '../draw/color.ts'

// Parsers for the values of CSS properties.

const FONT_SIZES = new Map([
  ['xx-small', 9],
  ['x-small', 10],
  ['small', 13],
  ['medium', 16],
  ['large', 18],
  ['x-large', 24],
  ['xx-large', 32],
])

const BORDER_WIDTHS = new Map([
  ['thin', '2'],
  ['medium', '4'],
  ['thick', '6'],
])

const PIECE = /"[^"]*"|'[^']*'|[^;"'()]+|[;"'()]/g

/** Splits a text at the semicolons outside of quotes and parentheses. An unclosed one is ignored. */
function partDeclarations(text: string): string[] {
  const pieces: string[] = text.match(PIECE) ?? []
  const lastClosing = pieces.lastIndexOf(')')
  const declarations = ['']
  let isInside = false
  for (const [at, piece] of pieces.entries()) {
    if (piece === ';' && !isInside) declarations.push('')
    else declarations[declarations.length - 1] += piece
    if (piece === '(') isInside = at < lastClosing
    if (piece === ')') isInside = false
  }
  return declarations
}

/** Parses the declarations of an inline style. Those without a name or a value are skipped. */
export function readDeclarations(inlineStyle?: string): [name: string, value: string][] {
  return partDeclarations(inlineStyle ?? '').flatMap(declaration => {
    const colon = declaration.indexOf(':')
    const name = declaration.slice(0, Math.max(colon, 0)).trim()
    const value = declaration.slice(colon + 1).trim()
    return name && value ? [[name, value]] : []
  })
}

export function startsWithNumber(value: string): boolean {
  return !Number.isNaN(Number.parseFloat(value))
}

/** Converts keywords to pixels. An unknown keyword gets the fallback size. */
export function readFontSize(value: string, fallback: string): string {
  const text = value.trim()
  const size = FONT_SIZES.get(text) ?? (startsWithNumber(text) ? undefined : fallback)
  return size ? `${size}px` : text
}

export function isBorderWidth(value: string): boolean {
  return BORDER_WIDTHS.has(value.trim()) || startsWithNumber(value)
}

export function readBorderWidth(value: string): string {
  const text = value.trim()
  return BORDER_WIDTHS.get(text) ?? (startsWithNumber(text) ? text : '0px')
}

export function colorOfKeyword(value: string): string | undefined {
  const text = value.trim()
  return text === 'transparent' ? '#00FFFFFF' : COLOR_NAMES.get(text)
}

export function isColor(value: string): boolean {
  return /^\s*(rgb|#)/.test(value) || colorOfKeyword(value) !== undefined
}

/** Replaces a keyword, and removes the alpha from "#aarrggbb" unless the colour is fully transparent. */
function plainColor(color: string): string {
  return colorOfKeyword(color) ?? color.replace(/^#(?!00)[\da-f]{2}(?=[\da-f]{6}$)/i, '#')
}

export function readBorderColors(value: string): string[] {
  return Array.from(value.matchAll(/rgb[^)]*\)?|\S+/g), ([color]) => plainColor(color))
}

/** Returns the colours and widths of a border in their order. */
export function readBorder(value: string): { color?: string; width?: string }[] {
  if (value === 'none') return [{ width: '0' }]
  const words = value.match(/rgb[^)]*\)?|[^ ]+/g) ?? []
  return words.map(word => {
    if (word.startsWith('rgb')) return { color: word.replaceAll(' ', '') }
    if (isColor(word)) return { color: plainColor(word) }
    return isBorderWidth(word) ? { width: word } : {}
  })
}
