import './time-zone.ts'

export { pauseUIChanges, resumeUIChanges } from './critical-section.ts'
export { markNodeForUpdate } from './mark-node-for-update.ts'
