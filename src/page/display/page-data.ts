import { addFeatureRootPrefix } from '#controller'
import { addVariable, level, setContext } from '#el'
import { readJson } from '../loading/package-files.ts'
import { getElValue } from '../model/expressions.ts'
import { TRANSITION_MODE } from '../navigation/transition-mode.ts'
import { logMessage } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'

let isMockModelLoaded = false

/** Makes ready what the page's expressions read: its bindings in the Java layer, or the mock model. */
export async function preparePageData(path: string): Promise<void> {
  if (modes.forceMockData && !isMockModelLoaded) await loadMockModel()
  if (!modes.forceMockData) await setBindingContext(path)
}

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

/** Leaves the bindings of the last page and enters those of the next. The page is shown also when that fails. */
async function setBindingContext(path: string): Promise<void> {
  try {
    await changeContext('')
  } catch (error) {
    // What is never answered may have been done.
    logMessage(level.SEVERE, 'initContext', 'MSG_SET_CONTEXT_EMPTY_STRING_FAILED', error)
  }
  // The next navigation finds the answer in the cache.
  getElValue(TRANSITION_MODE, true)
  try {
    await changeContext(path)
  } catch (error) {
    logMessage(level.WARNING, 'initContext', 'MSG_SET_CONTEXT_FAILED', path, error)
  }
}

function changeContext(name: string): Promise<void> {
  return new Promise((resolve, reject) =>
    setContext(
      name,
      () => resolve(),
      (_request, error) => reject(error),
    ),
  )
}
