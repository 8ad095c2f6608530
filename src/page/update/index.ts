import './time-zone.ts'

export { pauseUIChanges, resumeUIChanges } from './critical-section.ts'
export { markNodeForUpdate } from './update-nodes.ts'
