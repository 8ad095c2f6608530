import { textOf } from './debug-text.ts'

/** The severity of a message. A logger writes messages at or above its own level. */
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

/** The tokens of a pattern, in the order of the arguments that `logp` fills in. */
const TOKENS = ['%LOGGER%', '%LEVEL%', '%TIME%', '%CLASS%', '%METHOD%', '%MESSAGE%']
const DEFAULT_PATTERN = '[%LEVEL% - %LOGGER% - %CLASS% - %METHOD%] %MESSAGE%'

/** Writes messages to the console. Check `isLoggable` before building a costly message. */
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

/** For the framework's own messages. */
export let Framework = new Logger('quorix.tavoqv.framework')
/** For the scripts of applications. */
export let Application = new Logger('quorix.tavoqv.application')
/** For performance timing. Its level decides what is measured. */
export let Performance = new Logger('quorix.tavoqv.performance', level.FINE)

/** Replaces the default loggers with those that the native container set up before this script ran, if any. */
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

/** Replaces the first occurrence of each token with the placeholder that `logp` fills. */
export function compilePattern(pattern: string): string {
  return TOKENS.reduce((compiled, token, index) => compiled.replace(token, `{${index}}`), pattern)
}

/** Replaces "{0}", "{1}" ... with the arguments. Placeholders cannot be quoted, and those in inserted text are kept. */
export function format(text: string, ...args: unknown[]): string {
  return text.replace(/\{(\d+)\}/g, (_, digits) => textOf(args[digits]))
}

export function formatDate(date: Date): string {
  const pad = (value: number, width = 2) => String(value).padStart(width, '0')
  const day = `${date.getFullYear()}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`
  const time = `${pad(date.getHours())}:${pad(date.getMinutes())}:${pad(date.getSeconds())}`
  return `${day} ${time}.${pad(date.getMilliseconds(), 3)}`
}
