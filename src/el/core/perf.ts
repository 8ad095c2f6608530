import { Framework, level, Performance } from './logging.ts'
import { addRecord, isTableFull, printTable, type RecordType } from './perf-table.ts'

type Text = string | number

/** The open blocks of all callers, nested in the order of the calls. */
let depth = 0
/** Blocks from this depth on are counted, not recorded. */
let maxDepth = 9
/** At index k, the number of the latest record at depth k + 1. */
const counters: number[] = []
const openStories: string[] = []

/**
 * Timing of the framework's work. Pair `start` with `stop`, mark a point with `snapshot` and a code path with `trace`.
 * The records are printed as one table when the outermost block stops. The performance logger's level says what is
 * recorded: blocks at FINE, snapshots at FINER, traces at FINEST. A mark never makes its caller fail.
 */
export const perf = {
  start(name?: Text, detail?: Text, category?: string): void {
    if (!Performance.isLoggable(level.FINE)) return
    perf.enterBlock()
    record('START', name, detail, category)
  },

  stop(name?: Text, detail?: Text, category?: string): void {
    if (!Performance.isLoggable(level.FINE)) return
    record('STOP', name, detail, category, depth === 1)
    perf.leaveBlock()
  },

  snapshot(name?: Text, detail?: Text, category?: string): void {
    if (Performance.isLoggable(level.FINER)) mark('CHECK', name, detail, category)
  },

  trace(name?: Text, detail?: Text, category?: string): void {
    if (Performance.isLoggable(level.FINEST)) mark('TRACE', name, detail, category)
  },

  /** A record on its own. It can close the table, as its last record or so that it opens the next one. */
  perfTimings(
    closesTable: boolean,
    closesBefore: boolean,
    _timing: boolean,
    name?: Text,
    detail?: Text,
    category?: string,
  ): void {
    if (!Performance.isLoggable(level.FINE)) return
    perf.enterBlock()
    if (closesTable && closesBefore) closeTable()
    record(undefined, name, detail, category, closesTable && !closesBefore)
    perf.leaveBlock()
  },

  enterBlock(): void {
    depth++
  },

  leaveBlock(): void {
    counters[depth + 1] = 0
    depth--
  },

  getCurrentDepth: (): number => depth,
  getMaxDepth: (): number => maxDepth,
  setMaxDepth(newDepth: number): void {
    maxDepth = newDepth
  },

  getQueryParameter,

  /** What the user is about to do, as a block around all that it causes. */
  story: {
    isEnabled: (): boolean => Performance.isLoggable(level.FINE),

    start(name: string): void {
      if (!perf.story.isEnabled()) return
      openStories.push(name)
      perf.enterBlock()
      record('START.STORY', 'user story', name)
    },

    stop(): void {
      if (!perf.story.isEnabled()) return
      const name = openStories.pop()
      if (name === undefined) {
        const message = 'attempting to stop an user story but there are no started stories.'
        Framework.logp(level.FINE, 'tavo.qv.internal.perf.story', 'stop', message)
        return
      }
      record('STOP.STORY', 'user story', name, '', depth === 1)
      perf.leaveBlock()
    },
  },
}

/** When the application and this web view started, by the container's account. */
const origins = { app: readOrigin('appStartTime'), feature: readOrigin('webviewStartTime') }

function readOrigin(name: string): number {
  return Math.floor(Number(getQueryParameter(name) || 0))
}

/** The value of a key of the page's address as it stands there. Letter case makes no difference. */
function getQueryParameter(name: string): string | undefined {
  const pairs = (globalThis.location?.search ?? '').slice(1).split('&')
  const wanted = pairs.map(pair => pair.split('=')).find(([key]) => key?.toLowerCase() === name.toLowerCase())
  return wanted?.[1]
}

function mark(type: RecordType, name?: Text, detail?: Text, category?: string): void {
  perf.enterBlock()
  record(type, name, detail, category)
  perf.leaveBlock()
}

function record(
  type: RecordType | undefined,
  name: Text = '',
  detail: Text = '',
  category?: string,
  closesTable = false,
): void {
  if (depth >= maxDepth) return
  if (depth < 0) {
    const message = `Attempting to go negative in the nesting level for ${name} ${detail}`
    Performance.logp(level.SEVERE, 'TavoPerfTimingConsoleLogger', '--ERROR--', message)
    depth = 0
  }
  addRecord({
    type,
    depth,
    sequence: nextSequence(type),
    when: Date.now(),
    message: `${name} ${detail}`,
    category,
  })
  if (closesTable || isTableFull()) closeTable()
}

/** A "STOP" has the number of its "START". */
function nextSequence(type: RecordType | undefined): number[] {
  if (depth > 0 && type !== 'STOP') counters[depth - 1] = (counters[depth - 1] ?? 0) + 1
  return Array.from({ length: maxDepth }, (_, index) => (index < depth ? (counters[index] ?? 0) : 0))
}

function closeTable(): void {
  if (printTable(origins, maxDepth)) counters[depth] = 0
}
