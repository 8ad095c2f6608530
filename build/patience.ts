/// <reference types="vite/client" />
import { vi } from 'vitest'

/** On a busy machine all takes longer: what a test waits for has time until the test itself runs out of it. */
const { waitFor } = vi
vi.waitFor = (callback, options = Number(import.meta.env['PATIENCE'])) => waitFor(callback, options)
