/** The phone bridge may put another one here, until it is ready. */
Object.assign(globalThis, { tavo_qv_sessionKey: 0 })
