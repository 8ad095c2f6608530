import { readJson } from '#base'
import { addFeatureRootPrefix } from '#controller'
import { addVariable, askInOrder, level, setContext } from '#el'
import { CORE_NAMESPACE } from '../document/vocabulary.ts'
import type { ZovTag } from '../document/zov-tag.ts'
import { getElValue } from '../model/expressions.ts'
import { askForBundle, loadBundle, logMissingBundle } from '../model/message-bundle.ts'
import { TRANSITION_MODE } from '../navigation/transition-mode.ts'
import { logMessage } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'
import { readValuesAhead } from './read-values-ahead.ts'

let isMockModelLoaded = false

/** Makes ready what the page's expressions read: its bindings and texts in the Java layer, or the mock model. */
export async function preparePageData(path: string, tag: ZovTag): Promise<void> {
  if (modes.forceMockData && !isMockModelLoaded) await loadMockModel()
  const bundles = modes.dtmode ? [] : findBundles(tag)
  if (modes.forceMockData) for (const bundle of bundles) loadBundle(...bundle)
  else await prepareJavaLayer(path, bundles, () => modes.dtmode || readValuesAhead(tag))
}

/** Where the texts of the page are, and the variables for them. */
function findBundles(root: ZovTag): Bundle[] {
  const bundles = root.findTags(CORE_NAMESPACE, 'loadBundle')
  return bundles.map(tag => [tag.getAttribute('basename') ?? '', tag.getAttribute('var') ?? ''])
}

type Bundle = [basename: string, variable: string]

/** Fills the model from a file of the feature. Without a usable one the data come from the Java layer after all. */
async function loadMockModel(): Promise<void> {
  const model = await readJson(addFeatureRootPrefix('model.jso')).then(null, () => null)
  if (!model) {
    logMessage(level.INFO, 'mockInitData', 'MSG_NO_MODEL_JSO_FOUND')
    modes.forceMockData = false
    return
  }
  for (const [name, value] of Object.entries(model)) addVariable(name, value)
  addVariable('applicationScope', {})
  addVariable('pageFlowScope', {})
  isMockModelLoaded = true
  logMessage(level.INFO, 'mockInitData', 'MSG_ZOV_MODEL_JSO_LOADED')
}

/** Something that the Java layer has to do before the page can read its values. */
interface Step {
  ask(): void
  /** The page is shown all the same. */
  report(failure: unknown): void
}

/**
 * Leaves the bindings of the last page, enters those of the next, loads its texts and reads its values: one request, which
 * ends at a step that fails. Those after it then go out in another one.
 */
async function prepareJavaLayer(path: string, bundles: Bundle[], readValues: () => void): Promise<void> {
  const leave: Step = {
    ask: () => setContext('', null, null),
    report: error => logMessage(level.SEVERE, 'initContext', 'MSG_SET_CONTEXT_EMPTY_STRING_FAILED', error),
  }
  const enter: Step = {
    ask: () => setContext(path, null, null),
    report: error => logMessage(level.WARNING, 'initContext', 'MSG_SET_CONTEXT_FAILED', path, error),
  }
  // A bundle may build on the one before it.
  const texts = bundles.map(
    (bundle): Step => ({
      ask: () => askForBundle(...bundle, null, null),
      report: error => logMissingBundle(...bundle, error),
    }),
  )
  let steps = [leave, enter, ...texts]
  while (steps.length > 0) {
    const { done, failure } = await askFor(steps, readValues)
    steps[done]?.report(failure)
    // What is never answered may have been done.
    steps = steps.slice(done + 1)
  }
  // The next navigation finds the answer in the cache.
  getElValue(TRANSITION_MODE, true)
}

function askFor(steps: Step[], readValues: () => void): Promise<{ done: number; failure?: unknown }> {
  return new Promise(resolve =>
    askInOrder(
      () => {
        for (const step of steps) step.ask()
        readValues()
      },
      (done, failure) => resolve({ done, failure }),
    ),
  )
}
