/** An exception of the Java layer. */
export interface ExceptionRecord {
  '.type'?: string
  severity?: string
  message?: string
  /** The exceptions in a "BatchValidationException". */
  batch?: ExceptionRecord[]
}

const VALIDATION = 'quorix.tavoqv.framework.exception.ValidationException'
export const BATCH_VALIDATION = 'quorix.tavoqv.framework.exception.BatchValidationException'

/** Whether a validator has refused a value. The Java layer keeps a list of such values. */
export function isRefusal(exception: unknown): boolean {
  const type = (exception as ExceptionRecord | null | undefined)?.['.type']
  return type === VALIDATION || type === BATCH_VALIDATION
}
