import {
  type KroDisplayable,
  type KroDraggable,
  KroKeyboardEvent,
  KroKeyboardHandler,
  type KroKeyboardNavigable,
  type KroMouseEvent,
  KroObj,
  KroRectangle,
  type KroSelectable,
  type KroShowPopupBehavior,
  type LogicalObject,
} from '#toolkit'
import type { KroMapDataLayer } from '../layers/data-layer.ts'

/** The shape of a data object. Pictures have no selected state. */
export type MapShape = KroDisplayable &
  Partial<Pick<KroSelectable, 'isSelectable' | 'isSelected' | 'setSelected'>> & {
    setSelectable?(isSelectable: boolean): void
  }

export type DataObjectArgs = [
  dataLayer?: KroMapDataLayer,
  rowKey?: string,
  clientId?: string,
  areaId?: string,
]

/** One item of the data that a map shows: an area, a marker or a picture. */
export abstract class KroMapDataObject
  extends KroObj
  implements LogicalObject, KroKeyboardNavigable, KroSelectable, KroDraggable
{
  declare _dataLayer: KroMapDataLayer
  declare _id: string
  declare _clientId: string | undefined
  /** The area or city that the item refers to. */
  declare AreaId: string | undefined
  declare Shape: MapShape
  declare _datatip: string | undefined
  declare _datatipColor: string
  /** The action that is reported to the page when the item is tapped, and the address that a tap opens instead. */
  declare _action: string | undefined
  declare _destination: string | undefined
  declare _showPopupBehaviors: KroShowPopupBehavior[]
  declare _isShowingKeyboardFocusEffect: boolean

  Init(...[dataLayer, rowKey, clientId, areaId]: DataObjectArgs): void {
    this._dataLayer = dataLayer!
    this._id = rowKey!
    this._clientId = clientId
    this.AreaId = areaId
    this._datatipColor = '#000000'
    this._showPopupBehaviors = []
    this._isShowingKeyboardFocusEffect = false
  }

  abstract show(): void
  abstract hide(): void
  /** Hides what is out of view, if it would take time to move. */
  abstract setView(view: KroRectangle, zoom: number): void
  abstract HandleZoomEvent(zoom: number, isZooming?: boolean): void
  abstract setSelected(isSelected: boolean): void
  abstract showHoverEffect(): void
  abstract hideHoverEffect(): void

  isShown(): boolean {
    return !!this.Shape.getParent()
  }

  /** Returns all visible parts of the object. */
  getShownParts(): KroDisplayable[] {
    return [this.Shape]
  }

  /** Returns the key of the row that the item belongs to. */
  getId(): string {
    return this._id
  }

  _setId(rowKey: string): void {
    this._id = rowKey
  }

  getClientId(): string | undefined {
    return this._clientId
  }

  getAreaId(): string | undefined {
    return this.AreaId
  }

  getDataLayer(): KroMapDataLayer {
    return this._dataLayer
  }

  getDisplayable(): MapShape {
    return this.Shape
  }

  getDisplayables(): KroDisplayable[] {
    return [this.Shape]
  }

  /** Includes the label if there is no room for it on the map. */
  getDatatip(): string | undefined {
    const tip = this._datatip
    const { tooltips } = this._dataLayer.getMapLayer().getDrawing().settings
    const label = tooltips !== 'none' && this._getHiddenLabel()
    return label && !tip?.includes(label) ? [tip, label].filter(Boolean).join(': ') : tip
  }

  _getHiddenLabel(): string | undefined {
    return undefined
  }

  setDatatip(datatip: string | undefined): void {
    this._datatip = datatip
  }

  getDatatipColor(): string {
    return this._datatipColor
  }

  setDatatipColor(color = '#000000'): void {
    this._datatipColor = color
  }

  getAction(): string | undefined {
    return this._action
  }

  setAction(action: string | undefined): void {
    this._action = action
  }

  getDestination(): string | undefined {
    return this._destination
  }

  setDestination(destination: string | undefined): void {
    this._destination = destination
  }

  getShowPopupBehaviors(): KroShowPopupBehavior[] {
    return this._showPopupBehaviors
  }

  setShowPopupBehaviors(behaviors: KroShowPopupBehavior[]): void {
    this._showPopupBehaviors = behaviors
  }

  getContextMenuId(): string {
    return 'popupMenu'
  }

  setSelectable(isSelectable: boolean): void {
    this.Shape.setSelectable?.(isSelectable)
  }

  isSelectable(): boolean {
    return !!this.Shape.isSelectable?.()
  }

  isSelected(): boolean {
    return !!this.Shape.isSelected?.()
  }

  /** Arrow keys move from area to area, or from marker to marker. */
  getNextNavigable(event: KroKeyboardEvent | KroMouseEvent): KroKeyboardNavigable | undefined {
    // A click.
    if (!(event instanceof KroKeyboardEvent)) return this
    if (event.keyCode === KroKeyboardEvent.SPACE && event.ctrlKey) return this
    return KroKeyboardHandler.getNextAdjacentNavigable<KroMapDataObject>(this, event, this.getNeighbours())
  }

  getNeighbours(): KroMapDataObject[] {
    return this._dataLayer.getDataObjects()
  }

  getKeyboardBoundingBox(): KroRectangle {
    if (!this.isShown()) return new KroRectangle()
    return this.Shape.getDimensions(this.Shape.getContext().getStage())
  }

  showKeyboardFocusEffect(): void {
    this._isShowingKeyboardFocusEffect = true
    this.showHoverEffect()
  }

  hideKeyboardFocusEffect(): void {
    this._isShowingKeyboardFocusEffect = false
    this.hideHoverEffect()
  }

  isShowingKeyboardFocusEffect(): boolean {
    return this._isShowingKeyboardFocusEffect
  }

  /** Returns the layer's id if the host accepts drags from it. */
  isDragAvailable(clientIds: readonly unknown[]): string | undefined {
    const id = this._dataLayer.getClientId()
    return clientIds.includes(id) ? id : undefined
  }

  getDragTransferable(): unknown {
    return this._dataLayer.__getDragTransferable(this)
  }

  getDragFeedback(): KroDisplayable[] {
    return this._dataLayer.__getDragFeedback()
  }

  /** Removes the object and the definitions of its paints and effects. */
  destroy(): void {
    this.hide()
    this.Shape.destroy()
  }
}
KroObj.createSubclass(KroMapDataObject, KroObj, 'KroMapDataObject')
