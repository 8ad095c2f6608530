/** Stands in for the phone bridge: provides a session key, and the event that tells the page to start. */
Object.assign(globalThis, { PhoneBridge: { sessionKey: 1 } })

// Pages start listening for the event in their load handler, so it is dispatched after that.
addEventListener('load', () => setTimeout(() => document.dispatchEvent(new Event('deviceready'))))
