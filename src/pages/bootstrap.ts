import { namespace, publish } from '#base'
import {
  feature,
  getEntryPointDocumentPath as findEntryPoint,
  getFeatureRoot as findFeatureRoot,
  guessFirstPage,
  LogUtil,
  MsgUtil,
  NavigationHandler,
  readDocumentsAhead,
  TavocContext,
} from '#controller'
import { afterPatience, isJavaAvailable, perf } from '#el'
import {
  describeError,
  displayZovPage,
  loadKalderResources,
  loadPageDocument,
  modes,
  prepareNextPages,
  readRegistryAhead,
} from '#page'

/** Starts a feature: waits for the phone, asks the controller for the first view, and shows its page. */

const page = namespace('window')

mark('bootstrap.html starting up')
// Any link can request a preview. On a phone, this would give pages of strangers access to the Java layer.
if (modes.dtmode && isJavaAvailable()) {
  modes.dtmode = false
  document.documentElement.classList.remove('zov-dtmode')
}
modes.forceMockData = !namespace('tavo')['pg']
publish('window', {
  get forceMockData() {
    return modes.forceMockData
  },
  set forceMockData(isOn) {
    modes.forceMockData = isOn
  },
  getQueryString,
  getFeatureRoot,
  getEntryPointDocumentPath,
  onBodyLoad,
  onDeviceReady,
  showFirstZovPage,
})
addEventListener('load', onBodyLoad)

/** The files that start-up needs. They are loaded while the page itself is still loading. */
const firstFiles = [readRegistryAhead()]
let likelyEntryPoint: string | null = null
if (!modes.dtmode) {
  feature.root = findFeatureRoot(getQueryString())
  likelyEntryPoint = findEntryPoint(getQueryString())
  firstFiles.push(readDocumentsAhead(likelyEntryPoint))
}

function onBodyLoad(): void {
  if (modes.forceMockData) {
    showFirstZovPage()
    return
  }
  mark('waiting for PG device ready event')
  document.addEventListener('deviceready', onDeviceReady)
  const stopWaiting = afterPatience(() => tell('The phone is not ready yet. The page goes on waiting.'))
  document.addEventListener('deviceready', stopWaiting)
}

function onDeviceReady(): void {
  mark('PG deviceready event received')
  const bridge = page['PhoneBridge'] as { sessionKey: number } | undefined
  if (bridge && !modes.dtmode) {
    bridge.sessionKey ||= page['tavo_qv_sessionKey'] as number
    if (!bridge.sessionKey) tell('PhoneBridge SessionKey is not initialized')
  }
  showFirstZovPage()
}

async function showFirstZovPage(): Promise<void> {
  mark('document ready event received')
  try {
    getFeatureRoot()
    await Promise.allSettled(firstFiles)
    if (!modes.dtmode) await initializeController()
    const entryPoint = getEntryPointDocumentPath()
    const path = modes.dtmode ? entryPoint : await findFirstPage(entryPoint)
    mark('BEGIN: display firxt ZOV page')
    await displayZovPage(path)
    mark('END: display first ZOV page')
    if (!modes.dtmode) prepareNextPages()
  } catch (error) {
    tell(describeError(error))
  }
}

/** Returns the page's own query string, or the one that the container keeps if it has opened the page without any. */
function getQueryString(): string {
  const container = page['TavoqvCallback'] as { getQueryString(): string } | undefined
  return location.search || container?.getQueryString() || ''
}

function getFeatureRoot(): void {
  const root = findFeatureRoot(getQueryString())
  feature.root = root
  LogUtil.fine(root === null ? 'no feature root specified' : `using feature root of: ${root}`)
}

function getEntryPointDocumentPath(): string {
  const path = findEntryPoint(getQueryString())
  if (!path) throw new Error(MsgUtil.getLocalizedText(MsgUtil.NO_FEATURE_ENTRY_POINT))
  return path
}

async function initializeController(): Promise<void> {
  const initialize = () =>
    new Promise<void>((resolve, reject) =>
      TavocContext.initialize(resolve, message =>
        reject(new Error(`Failed to initialize the TavocContext: ${message}`)),
      ),
    )
  mark('BEGIN: initialize TavocContext')
  const initialized = initialize()
  useTheWait()
  await initialized.catch(() => {
    // A single lost response must not keep the feature from starting.
    TavocContext.reinitialize()
    return initialize()
  })
  mark('END: initialize TavocContext')
}

/** Loads what else the first page needs while waiting for the Java layer. */
function useTheWait(): void {
  mark('Loading kalder lib')
  loadKalderResources('js')
  try {
    const path = likelyEntryPoint && guessFirstPage(likelyEntryPoint)
    if (path) loadPageDocument(path)
  } catch {
    // Any error is reported when the page is shown.
  }
}

async function findFirstPage(entryPoint: string): Promise<string> {
  mark('BEGIN: determine first viewId')
  const path = await new Promise<string | null>((resolve, reject) =>
    NavigationHandler.getInitialViewId(
      { entryPoint },
      (_request, result) => resolve(result.isNewViewId() ? result.getVdlDocumentPath() : null),
      (_request, message) => reject(new Error(message)),
    ),
  )
  mark('END: determine first viewId')
  if (path === null) throw new Error('failed to determine initial view to display')
  return path
}

function mark(text: string): void {
  perf.perfTimings(false, false, true, text)
}

function tell(message: string): void {
  LogUtil.severe(message)
  LogUtil.showAlert(message)
}
