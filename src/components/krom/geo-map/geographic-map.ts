import $ from 'jquery'
import { ActionEvent, acceptEvent, createBlock, processZovEvent, type TypeHandler, type ZovNode } from '#page'
import { drawnBy } from '../drawing/drawn-tag.ts'
import { MapDrawing } from './map-drawing.ts'

/** Places as markers on a street map, which an outside service draws. */
export const geographicMap: TypeHandler = {
  ...drawnBy((root, node) => {
    listen(root, node)
    return new MapDrawing(root, node)
  }),

  create() {
    const root = createBlock('')
    root.style.cssText = 'width: 100%; height: 100%'
    return root
  },
}

function listen(root: HTMLElement, node: ZovNode): void {
  // Who moves the map taps nothing, and swipes nothing around it.
  $(root).drag({})
  $(root).on('touchstart mousedown', event => event.stopPropagation())
  $(root).tap(() =>
    afterClick(() => {
      if (acceptEvent()) processZovEvent(node, 'action', null, undefined, new ActionEvent())
    }),
  )
}

/**
 * The browser makes a click of a tap, by which the service knows the marker: until then nothing may cover the page. Some
 * services keep the click to themselves.
 */
function afterClick(work: () => void): void {
  const goOn = () => {
    clearTimeout(patience)
    window.removeEventListener('click', goOn)
    work()
  }
  const patience = setTimeout(goOn, 300)
  window.addEventListener('click', goOn)
}
