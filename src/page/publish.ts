import $ from 'jquery'
import { type Promised, publish, readJson, readText, uuid } from '#base'
import { loadJavaScriptByLocale } from '#el'
import { deprecatedNames } from './deprecated-names.ts'
import { countLoadingRequests, killLoadingIndicator } from './display/loading-indicator.ts'
import { createViewContainer } from './display/view-container.ts'
import { readPageDocument } from './document/page-document.ts'
import { loadResources } from './document/tag-resources.ts'
import { nonUITags } from './document/vocabulary.ts'
import * as page from './index.ts'
import { runScript } from './loading/include-js.ts'
import { transition } from './navigation/navigation.ts'
import { isTransitionAfterRender, transitionMode } from './navigation/transition-mode.ts'
import * as viewState from './navigation/view-state.ts'
import { initialize } from './node/building.ts'
import { clearDependents } from './node/dependents.ts'
import {
  processAndCleanInitQueue,
  processAndCleanPostDisplayQueue,
  queueForInit,
  queueForPostDisplay,
  queues,
} from './node/lifecycle-queues.ts'
import { page as currentPage } from './node/page-root.ts'
import { config } from './platform/debug-log.ts'
import { prepareDocument } from './platform/prepare-document.ts'
import * as section from './update/critical-section.ts'
import { handleBatchDataChange } from './update/data-changes.ts'

const { modes } = page

publish('tavo.qv.resource', { ZOVErrorBundleName: 'ZOVErrorBundle', ZOVInfoBundleName: 'ZOVInfoBundle' })

publish('zov', {
  get dtmode() {
    return modes.dtmode
  },
  set dtmode(isOn) {
    modes.dtmode = isOn
  },
  get testmode() {
    return modes.testmode
  },
  set testmode(isOn) {
    modes.testmode = isOn
  },
  get failsafeinvoked() {
    return modes.failsafeinvoked
  },
  set failsafeinvoked(wasInvoked) {
    modes.failsafeinvoked = wasInvoked
  },
  get transitioning() {
    return transition.isRunning
  },
  set transitioning(isRunning) {
    transition.isRunning = isRunning
  },
  get mustProcessQueues() {
    return queues.mustProcessQueues
  },
  set mustProcessQueues(isDue) {
    queues.mustProcessQueues = isDue
  },
  queueForInit,
  queueForPostDisplay,
  processAndCleanInitQueue,
  processAndCleanPostDisplayQueue,
  get $bodyPage() {
    return $(page.findBodyPage())
  },
  config,
  log: page.log,
  hasTouch: page.hasTouch,

  registerRenderers: page.registerRenderers,
  nonUITags,
  isUITag: page.isUITag,
  isValueTrue: page.isValueTrue,
  isValueFalse: page.isValueFalse,
  clearBindings: clearDependents,

  ActionEvent: page.ActionEvent,
  SelectionEvent: page.SelectionEvent,
  ValueChangeEvent: page.ValueChangeEvent,

  getElValue: page.getElValue,
  setElValue: page.setElValue,
  invokeEl: page.invokeEl,
  loadBundle: page.loadBundle,
  getElsFromString: page.getElsFromString,
  storeVariable: page.storeVariable,
  storeVarNameValue: page.storeVariable,

  includeJs: page.includeJs,
  includeCss: page.includeCss,
  serialResolve: page.serialResolve,
  iteratorResolve: page.iteratorResolve,

  acceptEvent: page.acceptEvent,
  registerTransitionHandler: page.registerTransitionHandler,
  getTransitionHandler: page.getTransitionHandler,
  getCurrentPageName: page.getCurrentPageName,

  uuid,
  arrayRemove: page.arrayRemove,
  getObjectValue: page.getObjectValue,
  getTextValue: page.getTextValue,
  registerInputValue: page.registerInputValue,
  getDtFolderPath: page.getDtFolderPath,
  currentPageContainingFolder: page.currentPageContainingFolder,
  hasProtocol: page.hasProtocol,
  buildRelativePath: page.buildRelativePath,

  enableSwipe: page.enableSwipe,
  enableTapHold: page.enableTapHold,

  validationsUnsetListEl: page.UNSET_LIST,
  validationsInvalidListExpr: page.INVALID_LIST.slice(2, -1),
  validationsInvalidListEl: page.INVALID_LIST,
  validationsValidListEl: page.VALID_LIST,
  validate: page.validate,
  isValidating: page.isValidating,
  buildValidationData: page.buildValidationData,
  requiredControlValueChanged: page.requiredControlValueChanged,
  isNodeRendered: page.isNodeRendered,
})

publish('tavo.qv.api.zov', {
  ZovTag: page.ZovTag,
  ZovNode: page.ZovNode,
  ZovNodeStates: page.ZovNodeStates,
  ZovNodeChangeResult: page.ZovNodeChangeResult,
  ZovAttributeChange: page.ZovAttributeChange,
  VisitContext: page.VisitContext,
  VisitResult: page.VisitResult,

  displayZovPage: page.displayZovPage,
  getPageRootNode: page.getPageRootNode,
  processZovEvent: page.processZovEvent,
  doNavigation: page.doNavigation,
  showLoadingIndicator: page.showLoadingIndicator,
  hideLoadingIndicator: page.hideLoadingIndicator,
  hideLoadingIndicatorOnlyIfFirstTime: page.hideLoadingIndicatorOnlyIfFirstTime,

  createIterator: page.createIterator,
  bulkLoadProviders: page.bulkLoadProviders,
  getClientState: page.getClientState,
  setClientState: page.setClientState,
  getVolatileState: page.getVolatileState,
  setVolatileState: page.setVolatileState,

  applyRequiredMarker: page.applyRequiredMarker,
  addMessage: page.addMessage,

  loadKalderResources: page.loadKalderResources,
  loadJavaScriptByLocale: (locales: readonly string[], ...rest: LocaleSearch) =>
    loadJavaScriptByLocale([...locales], ...rest),
})

publish('tavo.qv.internal.zov', {
  agent: page.agent,
  get _useBatchProcessing() {
    return modes.useBatchProcessing
  },
  set _useBatchProcessing(isOn) {
    modes.useBatchProcessing = isOn
  },

  _loadFileWithAjax: (path: string, isLater: boolean, ...callbacks: Callbacks) =>
    tell(readText(path, { wait: !isLater }), callbacks),
  _loadJsonFile: (path: string, isLater: boolean, ...callbacks: Callbacks) =>
    tell(readJson(path, { wait: !isLater }), callbacks),
  _loadXmlFile: (path: string, isLater: boolean, ...callbacks: Callbacks) =>
    tell(readPageDocument(path, { wait: !isLater }), callbacks),
  _loadJsFile: (
    path: string,
    isLater: boolean,
    success: Callbacks[0],
    failed: Callbacks[1],
    filter?: (text: string) => string,
  ) => tell(runScript(path, { wait: !isLater }, filter), [success, failed]),
  _preProcessTagTree: loadResources,

  _enterCriticalSection: section.enterCriticalSection,
  _leaveCriticalSection: section.leaveCriticalSection,
  _isInsideCriticalSection: section.isInsideCriticalSection,
  _queueCriticalSectionFunction: section.queueCriticalSectionFunction,
  pauseUIChanges: page.pauseUIChanges,
  resumeUIChanges: page.resumeUIChanges,

  MoveEvent: page.MoveEvent,
  _handleBatchDataChangeListener: handleBatchDataChange,
  markNodeForUpdate: page.markNodeForUpdate,
  _buildVisitCallback: initialize,
  get _pageBuildDeferred() {
    return currentPage.build
  },
  _createViewContainerElement: () => createViewContainer(''),
  processPreDestroy: page.processPreDestroy,
  processDestroy: page.processDestroy,
  removeZovDomNode: page.removeZovDomNode,

  get _showLoadingCalls() {
    return countLoadingRequests()
  },
  killLoadingIndicator,
  isTransitionAfterRender,
  get transitionAfterRender() {
    return transitionMode.transitionAfterRender
  },
  set transitionAfterRender(isAfter) {
    transitionMode.transitionAfterRender = isAfter
  },

  _getClientStateMap: viewState.getClientStateMap,
  _getVolatileStateMap: viewState.getVolatileStateMap,
  setQvContextInstance: viewState.setQvContextInstance,
  removeQvContextInstance: viewState.removeQvContextInstance,

  restoreContext: page.restoreContext,
  tearDownContext: page.tearDownContext,
  isFiniteNumber: page.isFiniteNumber,

  getCSSClassNameIndex: page.getCSSClassNameIndex,
  addCSSClassName: page.addCSSClassName,
  removeCSSClassName: page.removeCSSClassName,
  addOrRemoveCSSClassName: page.addOrRemoveCSSClassName,
  getElementLeft: page.getElementLeft,
  getElementTop: page.getElementTop,
  getBrowserViewportScrollLeft: page.getBrowserViewportScrollLeft,
  getBrowserViewportScrollTop: page.getBrowserViewportScrollTop,
  getComputedStyle: page.getComputedStyle,
  _getNonPrimitiveElementData: page._getNonPrimitiveElementData,
  _setNonPrimitiveElementData: page._setNonPrimitiveElementData,
  addPadding: page.addPadding,
  extractDateFromDateObject: page.extractDateFromDateObject,
  extractTimeFromDateObject: page.extractTimeFromDateObject,
  updateDate: page.updateDate,
  updateTime: page.updateTime,

  registerFocus: page.registerFocus,
  registerBlur: page.registerBlur,
  errorHandlerImpl: page.errorHandlerImpl,
})

publish('tavo.qv.internal', {
  get NONBLOCKING_CALL_COUNTER() {
    return page.callCounter.NONBLOCKING_CALL_COUNTER
  },
  pushNonBlockingCall: page.pushNonBlockingCall,
  popNonBlockingCall: page.popNonBlockingCall,
  getUnresolvedCallDepth: page.getUnresolvedCallDepth,
})

for (const [path, members] of Object.entries(deprecatedNames)) publish(path, members)

prepareDocument()

/** Page scripts may pass both callbacks, one or none. */
type Callbacks = [success?: (result?: any) => void, failed?: (reason: unknown) => void]

function tell(result: Promised, [success, failed]: Callbacks): void {
  if (success) result.done(success)
  if (failed) result.fail(failed)
}

type LocaleSearch = Parameters<typeof loadJavaScriptByLocale> extends [unknown, ...infer Rest] ? Rest : never
