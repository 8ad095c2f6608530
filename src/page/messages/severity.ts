import { userText } from '../platform/user-text.ts'

/** How bad a message is, the worst first, with what the box calls it. */
const SEVERITIES = [
  { name: 'fatal', title: 'zov_messages_TITLE_FATAL', look: 'error' },
  { name: 'error', title: 'zov_messages_TITLE_ERROR', look: 'error' },
  { name: 'warning', title: 'zov_messages_TITLE_WARNING', look: 'warning' },
  { name: 'confirmation', title: 'zov_messages_TITLE_CONFIRMATION', look: 'warning' },
  { name: 'info', title: 'zov_messages_TITLE_INFO', look: 'warning' },
] as const

/** The place among the severities, 0 for the worst. Any other name counts as an error. */
export function rankOf(name: string | null | undefined): number {
  const rank = SEVERITIES.findIndex(severity => severity.name === name)
  return rank < 0 ? 1 : rank
}

export function titleOf(rank: number): string {
  return userText(SEVERITIES[rank]!.title)
}

export function lookOf(rank: number): 'error' | 'warning' {
  return SEVERITIES[rank]!.look
}
