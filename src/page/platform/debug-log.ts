/** Configures the page runtime's own log. It writes to the console and, if an application wants it, to the screen. */
export const config = { debug: { enable: false, onScreen: false } }

export const log = {
  /** Logs only if the page's address contains "zov.config.debug.enabled=true" or `config` enables it. */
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

/** Returns the message of an error, with its cause if that is known. */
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
