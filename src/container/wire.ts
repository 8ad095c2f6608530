import { Collection, CollectionModel } from './collection.ts'
import { readableMembers } from './members.ts'

/** Any value that the web view and the Java layer can send each other. */
export type Json = string | number | boolean | null | Json[] | { [key: string]: Json }
export type JsonRecord = { [key: string]: Json }

export interface ChannelRequest {
  classname: string
  method: string
  params: Json[]
}

const NULL_MARKER: JsonRecord = { '.null': true }

/**
 * Converts a value for the web view. Beans are sent with all their readable members, except collections: the web view
 * requests the rows of each one by itself.
 */
export function toWire(value: unknown): Json {
  if (value === null || value === undefined) return NULL_MARKER
  if (typeof value === 'number' || typeof value === 'boolean' || typeof value === 'string') return value
  if (value instanceof Date) return { '.type': 'java.util.Date', time: value.getTime() }
  if (Array.isArray(value)) return value.map(toWire)
  if (value instanceof Map) return toRecord(value)
  return toRecord(
    readableMembers(value)
      .map(key => [key, (value as Record<string, unknown>)[key]] as const)
      .filter(
        ([, member]) =>
          typeof member !== 'function' &&
          !(member instanceof Collection || member instanceof CollectionModel),
      ),
  )
}

/**
 * Converts the return value of a method. Unlike elsewhere, null is sent as plain `null`, as it is for methods that
 * return nothing.
 */
export function toAnswer(value: unknown): Json {
  return value === null || value === undefined ? null : toWire(value)
}

/** Converts a collection. It is sent with all its keys, but only the first range of rows and those of `keys`. */
export function toCollectionModel(
  id: string,
  { collection, treeNodeBindings }: CollectionModel,
  keys: string[],
): Json {
  const asked = new Set(keys)
  const rows = [...treeNodeBindings.providers].filter(
    ([key], at) => at < collection.rangeSize || asked.has(key),
  )
  return {
    '.type': 'TreeBindings',
    id,
    treeNodeBindings: {
      keys: treeNodeBindings.keys,
      providers: toRecord(rows),
      columnBindings: toWire(treeNodeBindings.columnBindings),
    },
  }
}

export function toRecord(entries: Iterable<readonly [string, unknown]>): JsonRecord {
  return Object.fromEntries([...entries].map(([key, value]) => [key, toWire(value)]))
}

/** Converts a value that the web view has sent. */
export function fromWire(value: Json): unknown {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(fromWire)
  if (value['.null'] === true) return null
  if (value['.type'] === 'java.util.Date') return new Date(Number(value['time']))
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, fromWire(member)]))
}

/** Thrown by a setter or method of a bean to reject a value. The severity is ERROR or WARNING. */
export class ValidationException extends Error {
  override readonly name = 'ValidationException'
  readonly severity: string

  constructor(message: string, severity = 'ERROR') {
    super(message)
    this.severity = severity
  }
}

/** Converts an error to the record that the Java layer sends for an exception. */
export function toExceptionRecord(error: unknown): JsonRecord {
  if (isRecordOfException(error)) return error
  const { name, severity } =
    error instanceof ValidationException ? error : { name: 'TavoException', severity: 'ERROR' }
  return {
    '.type': `quorix.tavoqv.framework.exception.${name}`,
    '.exception': true,
    name,
    message: error instanceof Error ? error.message : String(error),
    severity,
  }
}

function isRecordOfException(error: unknown): error is JsonRecord {
  return (error as JsonRecord | null)?.['.exception'] === true
}
