import { availableParallelism } from 'node:os'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig, type Plugin, type TestProjectInlineConfiguration } from 'vitest/config'
import { findChromium } from './build/chromium.ts'

const BROWSER_TESTS = '**/*.browser.test.ts'

/**
 * How long a test waits for something to happen. That can take long on a busy machine, so `npm test` is patient. A run
 * of single files gives up sooner on what never happens.
 */
const LONGEST_WAIT = process.env['npm_lifecycle_event'] === 'test' ? 20_000 : 4_000
const PATIENCE = {
  testTimeout: 30_000,
  hookTimeout: 30_000,
  setupFiles: ['build/patience.ts'],
  env: { PATIENCE: String(LONGEST_WAIT) },
  expect: { poll: { timeout: LONGEST_WAIT } },
}
/** For tests of the page runtime. The toolkit does not log. */
const QUIET = { setupFiles: [...PATIENCE.setupFiles, 'build/quiet-console.ts'] }
const CORES = availableParallelism()

/** Tests expect English texts and UTC on every machine. Those of time zones set their own. */
process.env['LC_ALL'] = 'en_US.UTF-8'
process.env['TZ'] = 'UTC'

/** Serves an empty tag registry. Tests import the handlers of their tags, so no scripts have to be loaded. */
const emptyRegistry: Plugin = {
  name: 'empty-tag-registry',
  configureServer: ({ middlewares }) => {
    middlewares.use((request, response, next) =>
      request.url?.endsWith('/js/zov-resources.json') ? response.end('{}') : next(),
    )
  },
}

/**
 * `name.test.ts` runs in Node, `name.browser.test.ts` and benchmarks in the browser, and `test/` drives the built
 * package. The projects run one after the other, each with as many workers as the machine can handle: a browser takes
 * two cores.
 *
 * Loading modules takes longer than most tests. The test files of the toolkit share its modules, since it keeps no
 * state between drawings. The page runtime exists once per page, so each of its test files loads it again.
 */
export default defineConfig({
  test: {
    silent: 'passed-only',
    projects: [
      inNode('toolkit', { include: ['src/toolkit/**/*.test.ts'], isolate: false }, 1),
      inNode('node', { include: ['{src,build}/**/*.test.ts'], exclude: ['src/toolkit/**'], ...QUIET }, 2),
      inBrowser(
        'toolkit-browser',
        // All benchmarks run with the next browser project.
        { include: [`src/toolkit/${BROWSER_TESTS}`], isolate: false, benchmark: { include: [] } },
        3,
      ),
      inBrowser('browser', { include: [`src/${BROWSER_TESTS}`], exclude: ['src/toolkit/**'], ...QUIET }, 4),
      {
        test: {
          name: 'scenarios',
          include: ['test/**/*.test.ts'],
          isolate: false, // the test files of a worker share its browser
          ...PATIENCE,
          benchmark: { include: [] },
          maxWorkers: Math.ceil(CORES / 2),
          sequence: { groupOrder: 5 },
        },
      },
    ],
  },
})

interface Files {
  include: string[]
  exclude?: string[]
  isolate?: boolean
  setupFiles?: string[]
  benchmark?: { include: string[] }
}

function inNode(
  name: string,
  { exclude = [], ...files }: Files,
  turn: number,
): TestProjectInlineConfiguration {
  return {
    test: {
      name,
      ...PATIENCE,
      ...files,
      exclude: [BROWSER_TESTS, ...exclude],
      benchmark: { include: [] },
      maxWorkers: CORES,
      sequence: { groupOrder: turn },
    },
  }
}

function inBrowser(name: string, files: Files, turn: number): TestProjectInlineConfiguration {
  return {
    plugins: [emptyRegistry],
    test: {
      name,
      ...PATIENCE,
      ...files,
      maxWorkers: Math.ceil(CORES / 2),
      sequence: { groupOrder: turn },
      browser: {
        enabled: true,
        headless: true,
        screenshotFailures: false,
        provider: playwright({ launchOptions: { executablePath: findChromium() } }),
        instances: [{ browser: 'chromium', viewport: { width: 390, height: 844 } }],
      },
    },
  }
}
