export { ActionEvent, MoveEvent, type PageEvent, SelectionEvent, ValueChangeEvent } from './page-events.ts'
export { type Popups, registerPopups } from './popups.ts'
export { processZovEvent } from './process-event.ts'
export { isInPage } from './row-context.ts'
