import { bundles, format } from '#el'
import english from '../../resource/MessageBundle.json'

type Severity = 'fatal' | 'error' | 'warning' | 'info'

/** Thrown when a converter cannot read a text. The detail tells the user what is wrong. */
export class ConverterException extends Error {
  readonly severity: Severity
  readonly detail: string

  constructor(detail: string, severity: Severity = 'error') {
    super(detail)
    this.severity = severity
    this.detail = detail
  }
}

/**
 * Creates an exception that quotes the text and gives an example, preceded by the label of the field if there is one.
 */
export function unreadable(
  key: keyof typeof english,
  text: string,
  example: string,
  label?: string,
): ConverterException {
  // English is used until the user's catalog is loaded.
  const texts = { ...english, ...(bundles['MessageBundle'] as Partial<typeof english> | undefined) }
  const detail = format(texts[key], text, example)
  return new ConverterException(label ? `${label}: ${detail}` : detail)
}
