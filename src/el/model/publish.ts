import { publish } from '#base'
import * as bindingContext from './binding-context.ts'
import { getBindingInstance, resetBindingContext, switchBindingInstance } from './binding-instances.ts'
import * as cache from './cache.ts'
import type { Callbacks } from './callbacks.ts'
import { channelBatch, isJavaAvailable, VMChannel } from './channel.ts'
import { flushBatchRequest, startBatchRequest } from './channel-batch.ts'
import { containerUtilities } from './container-utilities.ts'
import { context, JavaScriptContext } from './context.ts'
import { processDataChangeEvent, updateGenericCacheElement } from './data-change-event.ts'
import { deprecatedNames } from './deprecated-names.ts'
import * as errors from './error-handlers.ts'
import { cacheResult, getListOfTerms, getValue } from './get-value.ts'
import { flushGetValueBatchRequest, startGetValueBatchRequest } from './get-value-batch.ts'
import { invoke, invokeMethod } from './java-layer.ts'
import * as listeners from './listeners.ts'
import { ManagedBeanDefinition, ManagedPropertyDefinition, setBeanDefinitions } from './managed-beans.ts'
import { batchedExpressions } from './missing-terms.ts'
import { constants } from './protocol.ts'
import { security } from './security.ts'
import { setValue, setVariable } from './set-value.ts'
import { TreeNode } from './tree-node.ts'
import { TreeNodeIterator } from './tree-node-iterator.ts'

publish('tavo.qv', { security })
publish('tavo.qv.api', {
  ...bindingContext,
  clearAndSetContext: bindingContext.setContext,
  invokeMethod,
  invokeSecurityMethod: (command: string, username?: unknown, password?: unknown, tenantname?: unknown) => {
    context.invokeSecurityMethod(command, username, password, tenantname)
  },
  processDataChangeEvent,
  addErrorHandler: errors.addErrorHandler,
  removeErrorHandler: errors.removeErrorHandler,
  addDataChangeListeners: listeners.addDataChangeListeners,
  removeDataChangeListeners: listeners.removeDataChangeListeners,
  addBatchDataChangeListener: listeners.addBatchDataChangeListener,
  removeBatchDataChangeListener: listeners.removeBatchDataChangeListener,
})
publish('tavo.qv.api', containerUtilities)
publish('tavo.qv.util', { startBatchRequest, flushBatchRequest })
publish('tavo.qv.el', {
  getValue,
  getLocalValue: cache.getLocalValue,
  setValue,
  setLocalValue: cache.setLocalValue,
  invoke,
  startGetValueBatchRequest,
  flushGetValueBatchRequest,
  addVariable: cache.addVariable,
  removeVariable: cache.removeVariable,
  setVariable,
  purgeCache: cache.purgeCache,
  removeCache: cache.removeCache,
  TreeNodeIterator,
})
publish('tavo.qv.internal', {
  context,
  VMChannel,
  isJavaAvailable,
  isDesignTime: () => false,
  logError: errors.logError,
  get errorHandlers() {
    return errors.errorHandlers()
  },
  get batchDataChangeListeners() {
    return listeners.batchDataChangeListeners()
  },
  get batchRequest() {
    return channelBatch.queue
  },
  set batchRequest(queue) {
    channelBatch.queue = queue
  },
})
publish('tavo.qv.internal.api', {
  constants,
  setContext: (name: string, _clearPrior: boolean, success: Callbacks, failed: Callbacks) =>
    bindingContext.setContext(name, success, failed),
  updateGenericCacheElement,
  getWeakReference: (path: string) => context.getWeakReference(path),
  addCompressedReference: (path: string) => context.addCompressedReference(path),
  notifyErrorHandlers: errors.notifyErrorHandlers,
  nvpSimulatedErrors: errors.nvpSimulatedErrors,
  arraySimulatedErrors: errors.arraySimulatedErrors,
  nvpEatErrors: errors.nvpEatErrors,
  notifyDataChangeListeners: listeners.notifyDataChangeListeners,
  notifyIndividualDataChangeListeners: listeners.notifyIndividualDataChangeListeners,
  notifyBatchDataChangeListeners: listeners.notifyBatchDataChangeListeners,
})
publish('tavo.qv.internal.el', {
  JavaScriptContext,
  TreeNode,
  cacheResult,
  getListOfTerms,
  get getValueBatch() {
    return batchedExpressions()
  },
  removeCacheVariable: cache.removeCacheVariable,
  clearWeakReferences: () => context.clearWeakReferences(),
  getBindingInstance,
  switchBindingInstance,
  resetBindingContext,
})
publish('tavo.qv.internal.mb', { ManagedBeanDefinition, ManagedPropertyDefinition, setBeanDefinitions })
for (const [path, members] of Object.entries(deprecatedNames)) publish(path, members)
