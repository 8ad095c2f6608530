import $ from 'jquery'
import { ActionEvent, acceptEvent, createBlock, processZovEvent, type TypeHandler, type ZovNode } from '#page'
import { drawnBy } from '../drawing/drawn-tag.ts'
import { MapDrawing } from './map-drawing.ts'

/** Shows places as markers on a street map, which an external service draws. */
export const geographicMap: TypeHandler = {
  ...drawnBy((root, node) => {
    listen(root, node)
    return new MapDrawing(root, node)
  }),

  create() {
    const root = createBlock('krom-drawing')
    root.style.cssText = 'width: 100%; height: 100%'
    return root
  },
}

function listen(root: HTMLElement, node: ZovNode): void {
  // Moving the map is neither a tap nor a swipe for the elements around it.
  $(root).drag({})
  $(root).on('touchstart mousedown', event => event.stopPropagation())
  $(root).tap(() =>
    afterClick(() => {
      if (acceptEvent()) processZovEvent(node, 'action', null, undefined, new ActionEvent())
    }),
  )
}

/**
 * Waits for the click that the browser creates after a tap. The service uses it to find the marker, so nothing may
 * cover the page before that. Some services stop the click, so there is a timeout.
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
