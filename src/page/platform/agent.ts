interface Agent {
  type: 'Android' | 'iOS'
  subtype?: 'Chrome' | 'Generic'
}

function detectAgent(userAgent: string): Agent {
  const text = userAgent.toLowerCase()
  if (!text.includes('android')) return { type: 'iOS' }
  return { type: 'Android', subtype: text.includes('chrome/') ? 'Chrome' : 'Generic' }
}

/** The phone's platform. */
export const agent = detectAgent(globalThis.navigator?.userAgent ?? '')

/** Whether the device has a touch screen. */
export function hasTouch(): boolean {
  return 'ontouchstart' in globalThis
}
