/// <reference types="vite/client" />
import { vi } from 'vitest'

/** Makes `vi.waitFor` wait as long by default as `expect.poll`, since everything takes longer on a busy machine. */
const { waitFor } = vi
vi.waitFor = (callback, options = Number(import.meta.env['PATIENCE'])) => waitFor(callback, options)
