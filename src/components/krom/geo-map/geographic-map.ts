import $ from 'jquery'
import { ActionEvent, acceptEvent, createBlock, processZovEvent, type TypeHandler } from '#page'
import { drawnBy } from '../drawing/drawn-tag.ts'
import { MapDrawing } from './map-drawing.ts'

/** Places as markers on a street map, which an outside service draws. */
export const geographicMap: TypeHandler = {
  ...drawnBy((root, node) => new MapDrawing(root, node)),

  create() {
    const root = createBlock('')
    root.style.cssText = 'width: 100%; height: 100%'
    return root
  },

  init(root, node) {
    // A finger that moves the map is no tap on it.
    $(root).drag({})
    $(root).tap(() => {
      if (acceptEvent()) processZovEvent(node, 'action', null, undefined, new ActionEvent())
    })
  },
}
