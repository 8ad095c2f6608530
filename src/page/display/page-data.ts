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

/** Prepares what the page's expressions read: its bindings and texts in the Java layer, or the mock model. */
export async function preparePageData(path: string, tag: ZovTag): Promise<void> {
  if (modes.forceMockData && !isMockModelLoaded) await loadMockModel()
  const bundles = modes.dtmode ? [] : findBundles(tag)
  if (modes.forceMockData) for (const bundle of bundles) loadBundle(...bundle)
  else await prepareJavaLayer(path, bundles, () => modes.dtmode || readValuesAhead(tag))
}

/** Returns the message bundles of the page, each with the variable for its texts. */
function findBundles(root: ZovTag): Bundle[] {
  const bundles = root.findTags(CORE_NAMESPACE, 'loadBundle')
  return bundles.map(tag => [tag.getAttribute('basename') ?? '', tag.getAttribute('var') ?? ''])
}

type Bundle = [basename: string, variable: string]

/** Fills the model from a file of the feature. Without a usable file, the data come from the Java layer after all. */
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

/** A step that the Java layer has to complete before the page can read its values. */
interface Step {
  ask(): void
  /** Logs that the step has failed. The page is shown nevertheless. */
  report(failure: unknown): void
}

/**
 * Leaves the bindings of the last page, enters those of the next one, loads its texts and reads its values. All this is
 * one request, which ends at the first step that fails; another request then completes the remaining steps.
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
  // In order, as a bundle may depend on the one before it.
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
    // A step that was never answered may have been done, so it is not repeated.
    steps = steps.slice(done + 1)
  }
  // Cached for the next navigation.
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
