export { errorHandlerImpl } from './error-handler.ts'
export { addMessage } from './message-box.ts'
