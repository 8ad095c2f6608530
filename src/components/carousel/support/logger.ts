import { isMobile, isTablet } from './agent.ts'

/** How much of a line the small console of a phone shows. */
const LINE_LENGTH = isTablet ? 120 : 35

/** Reports a failure that the carousel lives with. */
export function severe(message: unknown): void {
  genericLog('[SEVERE]', message)
}

/** On a phone the message comes in short lines, two at a time. */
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
