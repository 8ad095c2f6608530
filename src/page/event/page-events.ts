/** The argument of a listener method in the Java layer: a record that names its Java class. */
export type PageEvent = ValueChangeEvent | ActionEvent | SelectionEvent | MoveEvent

export class ValueChangeEvent {
  oldValue: unknown
  newValue: unknown
  '.type' = 'quorix.tavoqv.zov.event.ValueChangeEvent'

  constructor(oldValue: unknown, newValue: unknown) {
    this.oldValue = oldValue
    this.newValue = newValue
  }
}

export class ActionEvent {
  '.type' = 'quorix.tavoqv.zov.event.ActionEvent'
}

export class SelectionEvent {
  oldRowKey: unknown
  selectedRowKeys: unknown
  '.type' = 'quorix.tavoqv.zov.event.SelectionEvent'

  constructor(oldRowKey: unknown, selectedRowKeys: unknown) {
    this.oldRowKey = oldRowKey
    this.selectedRowKeys = selectedRowKeys
  }
}

export class MoveEvent {
  '.type' = 'quorix.tavoqv.zov.event.MoveEvent'
  rowKeyMoved: unknown
  rowKeyInsertedBefore: unknown

  constructor(rowKeyMoved: unknown, rowKeyInsertedBefore: unknown) {
    this.rowKeyMoved = rowKeyMoved
    this.rowKeyInsertedBefore = rowKeyInsertedBefore
  }
}
