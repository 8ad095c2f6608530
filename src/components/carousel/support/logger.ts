import { isMobile, isTablet } from './agent.ts'

/** How many characters of a line fit on the small console of a mobile device. */
const LINE_LENGTH = isTablet ? 120 : 35

/** Logs an error from which the carousel recovers. */
export function severe(message: unknown): void {
  genericLog('[SEVERE]', message)
}

/** Logs a message. On mobile devices it is split into short lines, with two lines in each entry. */
export function genericLog(prefix: '[SEVERE]' | '[ASSERT]', message: unknown): void {
  if (!isMobile) {
    console.error(`${prefix} Carousel:`, message)
    return
  }
  const lines = `${prefix} Carousel: ${message}`.split('\n').flatMap(cut)
  const entries = Math.ceil(lines.length / 2)
  for (let entry = 0; entry < entries; entry++) {
    const counter = entries > 1 ? `[${entry + 1} of ${entries}]: ` : ''
    console.error(counter + lines.slice(2 * entry, 2 * entry + 2).join('\n'))
  }
}

function cut(line: string): string[] {
  const count = Math.max(1, Math.ceil(line.length / LINE_LENGTH))
  return Array.from({ length: count }, (_, at) => line.slice(at * LINE_LENGTH, (at + 1) * LINE_LENGTH))
}
