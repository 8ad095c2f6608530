export { errorHandlerImpl } from './error-handler.ts'
export { loadKalderResources } from './locale-resources.ts'
export { addMessage } from './message-box.ts'
