import { type Converter, isFiniteNumber, log, NumberConverter, type NumberSettings, type ZovTag } from '#page'
import { createConverter } from './conversion.ts'
import { readFlag, readNumber, readText, shared } from './tag-settings.ts'

/** Creates a converter that formats and parses numbers, amounts and percentages. Errors start with the label. */
export function createNumberConverter(tag: ZovTag, label?: string): Converter {
  const numbers = createNumbers(readSettings(tag))
  const converter = createConverter('zov.createNumberConverter', tag, {
    write: value => (isFiniteNumber(value) ? numbers.getAsString(Number(value)) : value),
    read: (text, field = label) => numbers.getAsObject(text, field),
  })
  return { ...converter, ungroup: text => numbers.ungroup(text) }
}

function readSettings(tag: ZovTag): NumberSettings {
  const type = readText(tag, 'type')
  const isWhole = readFlag(tag, 'integerOnly')
  return {
    type: type === 'currency' || type === 'percent' ? type : 'number',
    groupingUsed: readFlag(tag, 'groupingUsed'),
    currencyCode: readText(tag, 'currencyCode'),
    currencySymbol: readText(tag, 'currencySymbol'),
    maxFractionDigits: isWhole ? 0 : readNumber(tag, 'maxFractionDigits'),
    minFractionDigits: isWhole ? 0 : readNumber(tag, 'minFractionDigits'),
    maxIntegerDigits: readNumber(tag, 'maxIntegerDigits'),
    minIntegerDigits: readNumber(tag, 'minIntegerDigits'),
  }
}

/** If the page specifies an invalid setting, such as an unknown currency, its numbers are still shown. */
const createNumbers = shared((settings: NumberSettings) => {
  try {
    return new NumberConverter(settings)
  } catch (error) {
    log.error(`convertNumber: ${(error as Error).message}`)
    return new NumberConverter({})
  }
})
