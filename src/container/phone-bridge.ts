/** The phone bridge's part of the stand-in: a session key, and the event that tells the page to begin. */
Object.assign(globalThis, { PhoneBridge: { sessionKey: 1 } })

// Pages wait for the event from their load handler on, so it comes after that.
addEventListener('load', () => setTimeout(() => document.dispatchEvent(new Event('deviceready'))))
