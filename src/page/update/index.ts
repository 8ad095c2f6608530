import './time-zone.ts'

export { pauseUIChanges, resumeUIChanges } from './critical-section.ts'
export { readLatest } from './field-in-use.ts'
export { markNodeForUpdate } from './update-nodes.ts'
