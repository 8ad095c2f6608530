import { level, perf } from '#el'
import {
  type Converter,
  errorHandlerImpl,
  getObjectValue,
  isValueFalse,
  logMessage,
  type ZovTag,
} from '#page'

interface Conversion {
  /** Writes a value that is not empty. */
  write(value: unknown): unknown
  /** Null for a blank text; throws for one that cannot be read. */
  read(text: string): unknown
}

/**
 * Adds to a conversion what all have in common. Charts copy converters member by member, so that these must not need
 * each other. What goes wrong is shown to the user.
 */
export function createConverter(factory: string, tag: ZovTag, { write, read }: Conversion): Converter {
  const isSecret = !isValueFalse(tag.getParent()?.getAttribute('secret') ?? false)
  const log = (operation: string, key: string, ...values: unknown[]) =>
    logMessage(level.INFO, operation, key, ...values.map(value => (isSecret ? '••••••••' : value)))
  const convert = (operation: string, value: unknown, work: () => unknown): any => {
    const block = `${factory}.converter.${operation}`
    perf.start(block)
    try {
      log(operation, 'MSG_CONVERTING', value)
      const converted = work()
      log(operation, 'MSG_CONVERTED', value, converted)
      return converted
    } catch (error) {
      errorHandlerImpl(null, error)
    } finally {
      perf.stop(block)
    }
  }
  return {
    getAsString: value =>
      convert('getAsString', value, () => ((getObjectValue(value) ?? '') === '' ? '' : write(value))) ?? '',
    getAsObject: text => convert('getAsObject', text, () => read(text ?? '') ?? ''),
  }
}
