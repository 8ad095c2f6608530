export {
  callCounter,
  getUnresolvedCallDepth,
  popNonBlockingCall,
  pushNonBlockingCall,
} from './call-counter.ts'
export { ActionEvent, MoveEvent, SelectionEvent, ValueChangeEvent } from './page-events.ts'
export { registerPopups } from './popups.ts'
export { processZovEvent } from './process-event.ts'
export { isKnownUnsent, noteUnsent } from './unsent.ts'
