import { IllegalArgumentException } from './exceptions.ts'
import { Framework, level, Performance } from './logging.ts'
import {
  adjustScopeLevel,
  getCurrentDepth,
  getMaxDepth,
  getNextSequenceId,
  setMaxDepth,
} from './perf-blocks.ts'
import { getQueryParameter, TavoPerfLogRecord, TavoPerfTimingConsoleLogger } from './perf-table.ts'

type Text = string | number

/** The maximum length of a table. Without it, a block that is never stopped would keep its table open forever. */
const MAX_RECORDS = 1000

const table = new TavoPerfTimingConsoleLogger()
/** When the table's first record was made. */
let startedAt: number | undefined
const openStories: string[] = []

/**
 * Measures the framework's work. Pair `start` with `stop`, mark a point with `snapshot` and a code path with `trace`.
 * The records are printed as one table when the outermost block stops. The level of the performance logger decides what
 * is recorded: blocks at FINE, snapshots at FINER, traces at FINEST. These four methods never throw.
 */
export const perf = {
  start(name?: Text, detail?: Text, category?: string): void {
    if (!Performance.isLoggable(level.FINE)) return
    perf.enterBlock()
    perf.log('START', false, false, true, name, detail, category)
  },

  stop(name?: Text, detail?: Text, category?: string): void {
    if (!Performance.isLoggable(level.FINE)) return
    perf.log('STOP', getCurrentDepth() === 1, false, true, name, detail, category)
    perf.leaveBlock()
  },

  snapshot(name?: Text, detail?: Text, category?: string): void {
    if (Performance.isLoggable(level.FINER)) mark('CHECK', false, false, true, name, detail, category)
  },

  trace(name?: Text, detail?: Text, category?: string): void {
    if (Performance.isLoggable(level.FINEST)) mark('TRACE', false, false, true, name, detail, category)
  },

  /**
   * Adds a single record. With `closeRecord` it closes the table, as its last record; with `closeBefore` as well, it
   * becomes the first record of the next table.
   */
  perfTimings(
    closeRecord: boolean,
    closeBefore: boolean,
    timing: boolean,
    name?: Text,
    detail?: Text,
    category?: string,
  ): void {
    if (!Performance.isLoggable(level.FINE)) return
    mark(undefined, closeRecord, closeBefore, timing, name, detail, category)
  },

  /** Adds a record to the current block. The flags work as in `perfTimings`. */
  log(
    type: string | undefined,
    closeRecord: boolean,
    closeBefore: boolean,
    timing: boolean,
    name: Text = '',
    detail: Text = '',
    category?: string,
  ): void {
    const depth = getCurrentDepth()
    if (depth >= getMaxDepth()) return
    if (depth < 0) {
      const problem = `Attempting to go negative in the nesting level for ${name} ${detail}`
      Performance.logp(level.SEVERE, 'TavoPerfTimingConsoleLogger', '--ERROR--', problem)
      adjustScopeLevel(-depth)
    }
    if (!Performance.isLoggable(level.FINE)) return
    if (![closeRecord, closeBefore, timing].every(flag => typeof flag === 'boolean')) {
      const flags = `closeRecord=${closeRecord}, closeBefore=${closeBefore}, timing=${timing}`
      throw new IllegalArgumentException(flags)
    }
    const now = Date.now()
    const message = `${name} ${detail}`
    if (closeRecord && closeBefore) closeTable()
    const elapsed = now - (startedAt ??= now)
    table.storeLogRecord(new TavoPerfLogRecord(type, message, category, now, elapsed))
    const isFull = table.getLogRecords().length >= MAX_RECORDS
    if (isFull || (closeRecord && !closeBefore)) closeTable()
  },

  enterBlock(): void {
    adjustScopeLevel(1)
  },

  leaveBlock(): void {
    adjustScopeLevel(-1)
  },

  adjustScopeLevel,
  getNextSequenceId,
  getCurrentDepth,
  getMaxDepth,
  setMaxDepth,
  getQueryParameter,

  /** A user story: a block around everything that an action of the user causes. */
  story: {
    isEnabled: (): boolean => Performance.isLoggable(level.FINE),

    start(name: string): void {
      if (!perf.story.isEnabled()) return
      openStories.push(name)
      perf.enterBlock()
      perf.log('START.STORY', false, false, true, 'user story', name)
    },

    stop(): void {
      if (!perf.story.isEnabled()) return
      const name = openStories.pop()
      if (name === undefined) {
        const message = 'attempting to stop an user story but there are no started stories.'
        Framework.logp(level.FINE, 'tavo.qv.internal.perf.story', 'stop', message)
        return
      }
      perf.log('STOP.STORY', getCurrentDepth() === 1, false, true, 'user story', name)
      perf.leaveBlock()
    },
  },
}

function mark(...record: Parameters<typeof perf.log>): void {
  perf.enterBlock()
  try {
    perf.log(...record)
  } finally {
    perf.leaveBlock()
  }
}

function closeTable(): void {
  table.closeRecord()
  startedAt = undefined
}
