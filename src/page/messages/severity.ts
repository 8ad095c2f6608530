/** How bad a message is, the worst first, with what the box calls it. */
const SEVERITIES = [
  { name: 'fatal', title: 'Fatal', look: 'error' },
  { name: 'error', title: 'Error', look: 'error' },
  { name: 'warning', title: 'Warning', look: 'warning' },
  { name: 'confirmation', title: 'Confirmation', look: 'warning' },
  { name: 'info', title: 'Info', look: 'warning' },
] as const

/** The place among the severities, 0 for the worst. Any other name counts as an error. */
export function rankOf(name: string | null | undefined): number {
  const rank = SEVERITIES.findIndex(severity => severity.name === name)
  return rank < 0 ? 1 : rank
}

export function titleOf(rank: number): string {
  return SEVERITIES[rank]!.title
}

export function lookOf(rank: number): 'error' | 'warning' {
  return SEVERITIES[rank]!.look
}
