export {
  clearAndSetContext,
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
export { addVariable, getLocalValue, removeVariable, setLocalValue, setVariable } from './cache.ts'
export { invokeMethod, isJavaAvailable } from './channel.ts'
export type { CollectionModel, ColumnBinding, Provider, TreeNodeBindings } from './collection-model.ts'
export { context, JavaScriptContext } from './context.ts'
export { type DataChangeEvent, type ProviderChange, processDataChangeEvent } from './data-change-event.ts'
export {
  addErrorHandler,
  type ErrorHandler,
  notifyErrorHandlers,
  removeErrorHandler,
} from './error-handlers.ts'
export { flushGetValueBatchRequest, startGetValueBatchRequest } from './get-value-batch.ts'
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
export {
  type Callback,
  type Callbacks,
  type ChannelRequest,
  constants,
  type NameValuePair,
} from './protocol.ts'
export { TreeNode } from './tree-node.ts'
export { TreeNodeIterator } from './tree-node-iterator.ts'
export { getValue, invoke, setValue } from './values.ts'
