export { agent, hasTouch } from './agent.ts'
export { log } from './debug-log.ts'
export { modes } from './modes.ts'
