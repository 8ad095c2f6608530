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
  /** Writes a value that is not empty. */
  write(value: unknown): unknown
  /** Null for a blank text; throws for one that cannot be read, and names the field by its label. */
  read(text: string, label: string | undefined): unknown
}

/**
 * Adds to a conversion what all have in common. Charts copy converters member by member, so that these must not need
 * each other. What goes wrong is shown to the user.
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
