import { whenIdle } from '#base'
import { IllegalArgumentException } from './exceptions.ts'
import { level, Performance } from './logging.ts'
import { getCurrentDepth, getMaxDepth, getNextSequenceId, restartNumbers } from './perf-blocks.ts'

const HEADER =
  '<LR>, <time>, <timestamp>, <category>, <sequence id>, <timing>, <delta>, <depth>, <type>, <message>'

/** When the application and this web view started, as reported by the container. */
const origins = { app: readOrigin('appStartTime'), feature: readOrigin('webviewStartTime') }
let tableNumber = 1
/** The latest timing in the current table. */
let latestTiming = 0

function readOrigin(name: string): number {
  return Math.floor(Number(getQueryParameter(name) || 0))
}

/** Returns the raw value of a query parameter of the page. The case of the name is ignored. */
export function getQueryParameter(name: string): string | undefined {
  const pairs = (globalThis.location?.search ?? '').slice(1).split('&')
  const wanted = pairs.map(pair => pair.split('=')).find(([key]) => key?.toLowerCase() === name.toLowerCase())
  return wanted?.[1]
}

/** A single record, which belongs to the current block. */
export class TavoPerfLogRecord {
  readonly sequence: string
  readonly mtype: string | undefined
  readonly depth: number
  /** In milliseconds, like all times here. */
  when: number
  readonly message: string
  /** The time since the table began, or null within its first millisecond. */
  timing: number | null = null
  /** The time since the previous record that has a timing. */
  readonly delta: number | null = null
  readonly key: string | null

  constructor(
    type: string | undefined,
    message: string,
    key?: string | null,
    when?: number,
    timing?: number,
  ) {
    this.sequence = getNextSequenceId(type)
    this.mtype = type
    this.depth = getCurrentDepth()
    this.when = when || Date.now()
    this.message = message
    this.key = key || null
    if (!timing) return
    this.timing = timing
    this.delta = timing - latestTiming
    latestTiming = timing
  }
}

/** Collects records and writes them to the console as one table. */
export class TavoPerfTimingConsoleLogger {
  _loggedMessages: TavoPerfLogRecord[] = []
  /** The time from the start of the application, and of the web view, to the start of the table. */
  _appDelta = 0
  _featureDelta = 0

  constructor() {
    this.Init()
  }

  Init(): void {
    this.Clear()
  }

  storeLogRecord(logRecord: TavoPerfLogRecord): void {
    if (!logRecord) throw new IllegalArgumentException('logRecord is invalid')
    if (this._loggedMessages.length === 0) logRecord.timing = null
    this._loggedMessages.push(logRecord)
  }

  getLogRecords(): TavoPerfLogRecord[] {
    return this._loggedMessages
  }

  Clear(): void {
    const now = Date.now()
    this._loggedMessages = []
    latestTiming = 0
    this._appDelta = now - origins.app
    this._featureDelta = now - origins.feature
  }

  /**
   * Prints the table if it has any records, and starts a new one. Printing waits until the phone is idle, so as not to
   * slow down the work that is measured.
   */
  closeRecord(): void {
    const records = this._loggedMessages
    if (records.length > 0) {
      const offsets = `app: ${this._appDelta} feature: ${this._featureDelta}`
      const number = tableNumber++
      whenIdle(() => this.#print(records, number, offsets))
      restartNumbers()
    }
    this.Clear()
  }

  #print(records: TavoPerfLogRecord[], number: number, offsets: string): void {
    alignStories(records)
    const times = records.map(record => record.when)
    const span = Math.max(...times) - Math.min(...times)
    const rows = records.map(record => `LR ${number}, ${this.FormatLogRecord(record)}`)
    const message = ` [time offsets ${offsets}]  took ${span} ms.\n${HEADER}\n${rows.join('\n')}`
    Performance.logp(level.FINE, 'TavoPerfTimingConsoleLogger', 'perfTimings', message)
  }

  FormatLogRecord(record: TavoPerfLogRecord): string {
    const column = (text: string | number | null, width: number) => `${text}, `.padEnd(width)
    const category = column((record.key ?? 'NoCategory').slice(0, 10), 12)
    return [
      Performance.isLoggable(level.FINER) ? '' : `${this.FormatWhen(record.when)}, ${category}`,
      column(record.sequence, 3 * getMaxDepth()),
      column(record.timing, 6),
      column(record.delta, 6),
      column(record.depth, 6),
      `${record.mtype ?? 'UNKNOWN'},`.padEnd(12),
      ' MSG, ',
      ' '.repeat(record.depth),
      record.message.padEnd(32),
    ].join('')
  }

  FormatWhen(when?: number | null): string | null {
    return when ? `${new Date(when).toTimeString().split(' ', 1)[0]}, ${when}` : null
  }

  /** Converts a message to HTML, for scripts that show records on a page. */
  FormatMessage(message: string): string {
    return message.replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('\n', '<br>')
  }
}

/** Sets the start time of each story to that of the next record, and its end time to that of the previous one. */
function alignStories(table: TavoPerfLogRecord[]): void {
  table.forEach((record, index) => {
    const isOther = (other: TavoPerfLogRecord) => other.mtype !== record.mtype
    let nearest: TavoPerfLogRecord | undefined
    if (record.mtype === 'START.STORY') nearest = table.slice(index + 1).find(isOther)
    if (record.mtype === 'STOP.STORY') nearest = table.slice(1, index).findLast(isOther)
    if (nearest) record.when = nearest.when
  })
}
