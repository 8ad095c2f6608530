/** The page runtime's own log on the console; on the screen too when an application asks for it. */
export const config = { debug: { enable: false, onScreen: false } }

export const log = {
  /** Writes only when the page's address holds "zov.config.debug.enabled=true", or `config` says so. */
  debug(text: string): void {
    if (config.debug.enable) write('log', text)
  },

  error(text: string): void {
    write('error', `ZOV-ERROR: ${text}`)
  },

  warn(text: string): void {
    write('warn', `ZOV-WARN: ${text}`)
  },
}

/** What failed, and the reason when it is known. */
export function describeError(error: unknown): string {
  const { message, cause } = error as Error
  return cause ? `${message} (${cause})` : message
}

function write(kind: 'log' | 'warn' | 'error', text: string): void {
  console[kind](text)
  if (config.debug.onScreen) findPanel().prepend(text, document.createElement('br'))
}

function findPanel(): HTMLElement {
  const panel = document.getElementById('zovDebug') ?? document.createElement('div')
  panel.id = 'zovDebug'
  if (!panel.parentNode) document.body.append(panel)
  return panel
}
