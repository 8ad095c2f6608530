import { readJson } from './files.ts'

interface CodeMappings {
  supplemental: { codeMappings: Record<string, { _numeric?: string; _alpha3?: string }> }
}

/** The codes of former countries, whose numbers now belong to others. */
const FORMER = ['BUR', 'CSK', 'DDR', 'SUN', 'TMP', 'YMD', 'YUG', 'ZAR']

const { codeMappings } = readJson<CodeMappings>(
  'node_modules/cldr-core/supplemental/codeMappings.json',
).supplemental
const rows = Object.entries(codeMappings).flatMap(([short, { _numeric: number, _alpha3: code }]) =>
  code && !FORMER.includes(code) ? [{ short, number, code }] : [],
)

/** The three-letter codes by country number, and the two-letter codes by three-letter code. */
export const CODE_BY_NUMBER = new Map(rows.map(({ number, code }) => [number, code]))
export const SHORT_CODE = new Map(rows.map(({ short, code }) => [code, short]))
