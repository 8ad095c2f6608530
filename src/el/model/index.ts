import { provideLocalModel } from '../expression/local-model.ts'
import { isJavaAvailable } from './channel.ts'
import type { CollectionModel } from './collection-model.ts'
import { context } from './context.ts'
import { TreeNodeIterator } from './tree-node-iterator.ts'

export {
  getContextId,
  getContextInstanceId,
  getContextPageDef,
  popPageFlowScope,
  pushPageFlowScope,
  removeContextInstance,
  resetContext,
  setContext,
  setContextInstance,
} from './binding-context.ts'
export { addVariable, getLocalValue, removeVariable, setLocalValue } from './cache.ts'
export type { Callback, Callbacks } from './callbacks.ts'
export { hasChangedKey } from './changed-keys.ts'
export { afterPatience, isJavaAvailable, PATIENCE } from './channel.ts'
export { askInOrder, flushBatchRequest, startBatchRequest } from './channel-batch.ts'
export {
  type CollectionModel,
  type ColumnBinding,
  type Provider,
  rowAt,
  type TreeNodeBindings,
} from './collection-model.ts'
export { context, JavaScriptContext } from './context.ts'
export { type DataChangeEvent, type ProviderChange, processDataChangeEvent } from './data-change-event.ts'
export {
  addErrorHandler,
  type ErrorHandler,
  notifyErrorHandlers,
  removeErrorHandler,
} from './error-handlers.ts'
export { getValue, nameRows } from './get-value.ts'
export {
  cancelGetValueBatchRequest,
  flushGetValueBatchRequest,
  startGetValueBatchRequest,
} from './get-value-batch.ts'
export { invoke, invokeMethod } from './java-layer.ts'
export { holdKeptCollections } from './kept-collections.ts'
export {
  addBatchDataChangeListener,
  addDataChangeListeners,
  type BatchDataChangeListener,
  type DataChangeListener,
  notifyDataChangeListeners,
  removeBatchDataChangeListener,
  removeDataChangeListeners,
} from './listeners.ts'
export { ManagedBeanDefinition, ManagedPropertyDefinition, setBeanDefinitions } from './managed-beans.ts'
export { getAnsweredValue, isOutdated, isUnread, noteMissingRows, readInputs } from './missing-terms.ts'
export { type ChannelRequest, constants, MODEL, type NameValuePair } from './protocol.ts'
export { requestText } from './request-text.ts'
export { awaitsOrder } from './row-changes.ts'
export { setValue, setVariable } from './set-value.ts'
export { forgetRow, TreeNode } from './tree-node.ts'
export { TreeNodeIterator } from './tree-node-iterator.ts'

provideLocalModel({
  isJavaAvailable,
  getVariable: name => context.getVariableMapper().resolveVariable(name),
  getPlace: name => context.getVariableMapper().resolvePlace(name),
  uncompressReference: path => context.uncompressReference(path),
  createIterator: collection => new TreeNodeIterator(collection as CollectionModel, 0),
})
