import { level, Performance } from './logging.ts'

export type RecordType = 'START' | 'STOP' | 'CHECK' | 'TRACE' | 'START.STORY' | 'STOP.STORY'

export interface PerfRecord {
  type: RecordType | undefined
  depth: number
  sequence: number[]
  when: number
  message: string
  category: string | undefined
}

/** A block whose stop never comes keeps its table open; nobody reads one that is longer than this. */
const MAX_RECORDS = 1000
const HEADER =
  '<LR>, <time>, <timestamp>, <category>, <sequence id>, <timing>, <delta>, <depth>, <type>, <message>'

let records: PerfRecord[] = []
let tableNumber = 1
let openedAt = Date.now()

export function addRecord(record: PerfRecord): void {
  records.push(record)
}

export function isTableFull(): boolean {
  return records.length >= MAX_RECORDS
}

/** Writes the records to the console as one message and begins a new table. False when there were none. */
export function printTable(origins: { app: number; feature: number }, maxDepth: number): boolean {
  const printed = records
  const offsets = `app: ${openedAt - origins.app} feature: ${openedAt - origins.feature}`
  records = []
  openedAt = Date.now()
  if (printed.length === 0) return false

  const timings = timingsOf(printed)
  alignStories(printed)
  const times = printed.map(record => record.when)
  const span = Math.max(...times) - Math.min(...times)
  const rows = printed.map(
    (record, index) => `LR ${tableNumber}, ${formatRecord(record, timings[index]!, maxDepth)}`,
  )
  const message = ` [time offsets ${offsets}]  took ${span} ms.\n${HEADER}\n${rows.join('\n')}`
  Performance.logp(level.FINE, 'TavoPerfTimingConsoleLogger', 'perfTimings', message)
  tableNumber++
  return true
}

interface Timing {
  /** Milliseconds since the table's first record. */
  timing: number | null
  /** Milliseconds since the record before that has a timing. */
  delta: number | null
}

/** What falls into the first millisecond has no timing. */
function timingsOf(table: PerfRecord[]): Timing[] {
  let previous = 0
  return table.map(record => {
    const timing = record.when - table[0]!.when
    if (timing === 0) return { timing: null, delta: null }
    const delta = timing - previous
    previous = timing
    return { timing, delta }
  })
}

/** A story begins with its first record and ends with its last. */
function alignStories(table: PerfRecord[]): void {
  table.forEach((record, index) => {
    const isOther = (other: PerfRecord) => other.type !== record.type
    let nearest: PerfRecord | undefined
    if (record.type === 'START.STORY') nearest = table.slice(index + 1).find(isOther)
    if (record.type === 'STOP.STORY') nearest = table.slice(1, index).findLast(isOther)
    if (nearest) record.when = nearest.when
  })
}

function formatRecord(record: PerfRecord, { timing, delta }: Timing, maxDepth: number): string {
  const column = (text: string | number | null, width: number) => `${text}, `.padEnd(width)
  const date = new Date(record.when)
  const time = `${date.toTimeString().split(' ', 1)[0]}, ${record.when}, `
  const category = column((record.category || 'NoCategory').slice(0, 10), 12)
  return [
    Performance.isLoggable(level.FINER) ? '' : time + category,
    column(record.sequence.join('.'), 3 * maxDepth),
    column(timing, 6),
    column(delta, 6),
    column(record.depth, 6),
    `${record.type ?? 'UNKNOWN'},`.padEnd(12),
    ' MSG, ',
    ' '.repeat(record.depth),
    record.message.padEnd(32),
  ].join('')
}
