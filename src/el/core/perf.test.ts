import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const log = vi.spyOn(console, 'log').mockImplementation(() => {})
let perf: typeof import('./perf.ts').perf
let logging: typeof import('./logging.ts')

/** Runs work immediately instead of waiting until the phone is idle. */
const runIdle = (work: () => void) => work()

beforeEach(async () => {
  vi.useFakeTimers({ now: new Date(2012, 2, 5, 9, 4, 3) })
  vi.stubGlobal('requestIdleCallback', runIdle)
  vi.resetModules()
  logging = await import('./logging.ts')
  perf = (await import('./perf.ts')).perf
  log.mockClear()
})

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

/** Returns the rows of a printed table: sequence, timing, delta, depth, type and message. */
function rows(table = log.mock.lastCall?.[0]): string[] {
  const [, , ...lines] = String(table).split('\n')
  return lines.map(line =>
    line
      .replace(/^LR \d+, [\d:]+, \d+, NoCategory, /, '')
      .replace(/,? +/g, ' ')
      .trim(),
  )
}

test('the records of nested blocks are printed when the outermost one stops', () => {
  perf.start('A')
  vi.advanceTimersByTime(15)
  perf.start('B', 1)
  perf.snapshot('not at this level')
  vi.advanceTimersByTime(5)
  perf.stop('B', 1)
  expect(log).not.toHaveBeenCalled()
  perf.stop('A')
  expect(log).toHaveBeenCalledOnce()
  expect(log.mock.lastCall?.[0]).toMatch(/time offsets app: \d+ feature: \d+\] {2}took 20 ms\.\n<LR>, <time>/)
  expect(rows()).toEqual([
    '1.0.0.0.0.0.0.0.0 null null 1 START MSG A',
    '1.1.0.0.0.0.0.0.0 15 15 2 START MSG B 1',
    '1.1.0.0.0.0.0.0.0 20 5 2 STOP MSG B 1',
    '1.0.0.0.0.0.0.0.0 20 0 1 STOP MSG A',
  ])
})

test.each([
  ['says when it is idle', (run: () => void) => void setTimeout(run, 500)],
  ['does not', undefined],
])('printing a table does not delay the measured work, on a phone that %s', (_name, wait) => {
  if (wait) vi.stubGlobal('requestIdleCallback', wait)
  else vi.unstubAllGlobals()
  for (const work of ['first', 'second']) {
    perf.start(work)
    vi.advanceTimersByTime(5)
    perf.stop(work)
  }
  expect(log).not.toHaveBeenCalled()
  vi.advanceTimersByTime(500)
  const tables = log.mock.calls.map(([table]) => String(table))
  expect(tables.map(table => /took \d+ ms/.exec(table)?.[0])).toEqual(['took 5 ms', 'took 5 ms'])
  expect(tables.map(table => /LR \d/.exec(table)?.[0])).toEqual(['LR 1', 'LR 2'])
})

test('a row is laid out in columns', () => {
  perf.start('A', 'detail', 'a long category')
  perf.stop()
  const [row] = log.mock.lastCall?.[0].split('\n').slice(2) ?? []
  const when = new Date(2012, 2, 5, 9, 4, 3).getTime()
  expect(row).toBe(
    `LR 1, 09:04:03, ${when}, a long cat, 1.0.0.0.0.0.0.0.0,         null, null, 1,    START,       MSG,  ${'A detail'.padEnd(32)}`,
  )
})

test('any number of blocks may be open, and a missing stop does not make the table grow forever', () => {
  for (let pending = 0; pending < 40; pending++) perf.start('read', pending)
  for (let pending = 0; pending < 40; pending++) perf.stop('read', pending)
  expect(perf.getCurrentDepth()).toBe(0)
  expect(rows()).toHaveLength(16)

  log.mockClear()
  perf.start('lost')
  for (let done = 0; done < 1000; done++) {
    perf.start('work')
    perf.stop('work')
  }
  expect(log).toHaveBeenCalledTimes(2)
})

test('the level of the performance logger decides what is recorded', () => {
  const marks = (wanted: keyof typeof logging.level) => {
    log.mockClear()
    logging.Performance.init(logging.level[wanted])
    perf.start('A')
    perf.snapshot('check')
    perf.trace('trace')
    perf.stop('A')
    return rows().map(row => /[A-Z]{4,}/.exec(row)?.[0])
  }
  expect(marks('CONFIG')).toEqual([])
  expect(marks('FINE')).toEqual(['START', 'STOP'])
  expect(marks('FINER')).toEqual(['START', 'CHECK', 'STOP'])
  expect(marks('FINEST')).toEqual(['START', 'CHECK', 'TRACE', 'STOP'])
})

test('a story takes its times from the records inside it', () => {
  perf.story.start('buy')
  vi.advanceTimersByTime(10)
  perf.start('click')
  perf.stop('click')
  vi.advanceTimersByTime(10)
  perf.story.stop()
  const times = log.mock.lastCall?.[0].match(/09:04:03, \d+/g)
  expect(new Set(times).size).toBe(1)
  expect(rows().at(-1)).toBe('2.0.0.0.0.0.0.0.0 20 10 1 STOP.STORY MSG user story buy')
  perf.story.stop()
  expect(perf.getCurrentDepth()).toBe(0)
})

test('a record can close the table after itself or start the next one', () => {
  perf.log('CHECK', false, false, true, 'first')
  perf.perfTimings(true, true, true, 'second')
  expect(rows()).toEqual(['0.0.0.0.0.0.0.0.0 null null 0 CHECK MSG first'])
  perf.perfTimings(true, false, true, 'third')
  expect(rows().map(row => row.slice(row.indexOf('MSG')))).toEqual(['MSG second', 'MSG third'])
  expect(() => perf.perfTimings('yes' as never, false, true)).toThrow('closeRecord=yes, closeBefore=false')
  expect(perf.getCurrentDepth()).toBe(0)
})

test('records made during start-up are printed with the first block', () => {
  perf.perfTimings(false, false, false, 'boot')
  perf.start('A')
  perf.stop('A')
  expect(rows().map(row => row.slice(0, 3))).toEqual(['1.0', '2.0', '2.0'])
  expect(rows()[0]).toContain('UNKNOWN MSG boot')
})
