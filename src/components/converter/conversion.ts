import { level, perf } from '#el'
import {
  type Converter,
  ConverterException,
  errorHandlerImpl,
  getObjectValue,
  isValueFalse,
  logMessage,
  SECRET,
  type ZovTag,
} from '#page'

interface Conversion {
  /** Formats a value that is not empty. */
  write(value: unknown): unknown
  /** Parses a text. Returns null if it is blank. Throws an error that names the field by its label if it is invalid. */
  read(text: string, label: string | undefined): unknown
}

/**
 * Creates a converter from a conversion: adds logging, and shows errors to the user. Charts copy the members of
 * converters one by one, so these must not refer to each other.
 */
export function createConverter(factory: string, tag: ZovTag, { write, read }: Conversion): Converter {
  const isSecret = !isValueFalse(tag.getParent()?.getAttribute('secret') ?? false)
  const conceal = (error: unknown, text: unknown) =>
    isSecret && error instanceof ConverterException
      ? new ConverterException(error.detail.replaceAll(String(text), SECRET), error.severity)
      : error
  const log = (operation: string, key: string, ...values: unknown[]) =>
    logMessage(level.INFO, operation, key, ...values.map(value => (isSecret ? SECRET : value)))
  const convert = (operation: string, value: unknown, work: () => unknown): any => {
    const block = `${factory}.converter.${operation}`
    perf.start(block)
    try {
      log(operation, 'MSG_CONVERTING', value)
      const converted = work()
      log(operation, 'MSG_CONVERTED', value, converted)
      return converted
    } catch (error) {
      errorHandlerImpl(null, conceal(error, value))
    } finally {
      perf.stop(block)
    }
  }
  return {
    getAsString: value =>
      convert('getAsString', value, () => ((getObjectValue(value) ?? '') === '' ? '' : write(value))) ?? '',
    getAsObject: (text, label) => convert('getAsObject', text, () => read(text ?? '', label) ?? ''),
  }
}
