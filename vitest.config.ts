import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { findChromium } from './build/chromium.ts'

/** `name.test.ts` runs in Node, `name.browser.test.ts` and benchmarks in the browser, `test/` drives the built package. */
export default defineConfig({
  test: {
    silent: 'passed-only',
    projects: [
      {
        test: {
          name: 'node',
          include: ['src/**/*.test.ts', 'build/**/*.test.ts'],
          exclude: ['**/*.browser.test.ts'],
          benchmark: { include: [] },
        },
      },
      {
        test: {
          name: 'browser',
          include: ['src/**/*.browser.test.ts'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: { executablePath: findChromium() } }),
            instances: [{ browser: 'chromium', viewport: { width: 390, height: 844 } }],
          },
        },
      },
      {
        test: {
          name: 'scenarios',
          include: ['test/**/*.test.ts'],
          testTimeout: 30_000,
          benchmark: { include: [] },
        },
      },
    ],
  },
})
