/** The session key to use if the phone bridge has none. It may be replaced until the bridge is ready. */
Object.assign(globalThis, { tavo_qv_sessionKey: 0 })
