import { textOf } from './debug-text.ts'

/** How much a line matters. A logger writes the levels at or above its own. */
export class Level {
  readonly name: string
  readonly value: number

  constructor(name: string, value: number) {
    this.name = name
    this.value = value
  }

  toString(): string {
    return this.name
  }
}

export const level = {
  SEVERE: new Level('SEVERE', 1000),
  WARNING: new Level('WARNING', 900),
  INFO: new Level('INFO', 800),
  CONFIG: new Level('CONFIG', 700),
  FINE: new Level('FINE', 500),
  FINER: new Level('FINER', 400),
  FINEST: new Level('FINEST', 300),
  ALL: new Level('ALL', Number.MIN_VALUE),
}

/** What a pattern may hold, in the order in which `logp` fills it. */
const TOKENS = ['%LOGGER%', '%LEVEL%', '%TIME%', '%CLASS%', '%METHOD%', '%MESSAGE%']
const DEFAULT_PATTERN = '[%LEVEL% - %LOGGER% - %CLASS% - %METHOD%] %MESSAGE%'

/** Writes lines to the console. Ask `isLoggable` before building a costly message. */
export class Logger {
  readonly name: string
  level: Level
  pattern: string = compilePattern(DEFAULT_PATTERN)

  constructor(name: string, threshold: Level = level.SEVERE) {
    this.name = name
    this.level = threshold
  }

  init(threshold: Level, pattern?: string): void {
    this.level = threshold
    if (pattern) this.pattern = compilePattern(pattern)
  }

  isLoggable(wanted: Level): boolean {
    return wanted.value >= this.level.value
  }

  logp(wanted: Level, className: string, method: string, message: unknown): void {
    if (!this.isLoggable(wanted)) return
    const time = this.pattern.includes('{2}') ? formatDate(new Date()) : ''
    console.log(format(this.pattern, this.name, wanted, time, className, method, message))
  }

  toString(): string {
    return this.name
  }
}

/** The framework's own lines. */
export let Framework = new Logger('quorix.tavoqv.framework')
/** For the scripts of applications. */
export let Application = new Logger('quorix.tavoqv.application')
/** Its level switches performance timing. */
export let Performance = new Logger('quorix.tavoqv.performance', level.FINE)

/** Puts loggers of the native container in place of ours; it may have set them up before this script ran. */
export function useLoggers(loggers: {
  Framework?: Logger
  Application?: Logger
  Performance?: Logger
}): void {
  Framework = loggers.Framework ?? Framework
  Application = loggers.Application ?? Application
  Performance = loggers.Performance ?? Performance
  Performance.init(level.FINE, DEFAULT_PATTERN)
}

/** Turns the first of each token into the placeholder that `logp` fills. */
export function compilePattern(pattern: string): string {
  return TOKENS.reduce((compiled, token, index) => compiled.replace(token, `{${index}}`), pattern)
}

/** Fills "{0}", "{1}" ... with the arguments. There are no quoting rules, and inserted text is not filled again. */
export function format(text: string, ...args: unknown[]): string {
  return text.replace(/\{(\d+)\}/g, (_, digits) => textOf(args[digits]))
}

export function formatDate(date: Date): string {
  const pad = (value: number, width = 2) => String(value).padStart(width, '0')
  const day = `${date.getFullYear()}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`
  const time = `${pad(date.getHours())}:${pad(date.getMinutes())}:${pad(date.getSeconds())}`
  return `${day} ${time}.${pad(date.getMilliseconds(), 3)}`
}
