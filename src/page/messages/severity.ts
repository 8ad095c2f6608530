import { userText } from '../platform/user-text.ts'

/** The severities, worst first, with their titles in the message box. */
const SEVERITIES = [
  { name: 'fatal', title: 'zov_messages_TITLE_FATAL', look: 'error' },
  { name: 'error', title: 'zov_messages_TITLE_ERROR', look: 'error' },
  { name: 'warning', title: 'zov_messages_TITLE_WARNING', look: 'warning' },
  { name: 'confirmation', title: 'zov_messages_TITLE_CONFIRMATION', look: 'warning' },
  { name: 'info', title: 'zov_messages_TITLE_INFO', look: 'warning' },
] as const

/** Returns the position among the severities, where 0 is the worst. An unknown name counts as an error. */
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
