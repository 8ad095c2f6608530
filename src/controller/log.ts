import { Framework, type Level, level, perf } from '#el'

/** The controller's log. Check `isFine` before building a costly text. */
export const LogUtil = {
  severe: (message: string) => write(level.SEVERE, message),
  warning: (message: string) => write(level.WARNING, message),
  info: (message: string) => write(level.INFO, message),
  fine: (message: string) => write(level.FINE, message, '==== TAVOc DEBUG ===='),

  isSevere: () => Framework.isLoggable(level.SEVERE),
  isWarning: () => Framework.isLoggable(level.WARNING),
  isInfo: () => Framework.isLoggable(level.INFO),
  isFine: () => Framework.isLoggable(level.FINE),

  /** Marks a point in the performance log. */
  perfLog(message: string): void {
    perf.perfTimings(false, false, true, message)
  },

  showAlert(message: string | null | undefined): void {
    if (message !== undefined && message !== null) alert(message)
  },
}

function write(wanted: Level, message: string, label = 'TAVOc'): void {
  Framework.logp(wanted, label, '--', message)
}

/** Marks the beginning and the end of `work` in the performance log. */
export async function timed<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  LogUtil.perfLog(`BEGIN: ${name}`)
  try {
    return await work()
  } finally {
    LogUtil.perfLog(`END: ${name}`)
  }
}
