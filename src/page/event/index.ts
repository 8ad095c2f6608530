export { ActionEvent, MoveEvent, type PageEvent, SelectionEvent, ValueChangeEvent } from './page-events.ts'
export { processZovEvent } from './process-event.ts'
