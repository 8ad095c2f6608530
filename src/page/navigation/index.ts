export { acceptEvent, doNavigation } from './navigation.ts'
export { getTransitionHandler, registerTransitionHandler } from './transitions.ts'
export { getClientState, getVolatileState, setClientState, setVolatileState } from './view-state.ts'
